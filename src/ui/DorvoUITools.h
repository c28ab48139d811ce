#pragma once
#include <string>

#include "engine/drawing/Texture2D.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class AssetPackage;
class DorvoPanel;
class ResTempData;

/// Small helpers for scene objects and the user interface.
class DorvoUITools : public Object {
public:
    static void describe(ClassOf<DorvoUITools>& it);

    // Load requests.
    /// For what the interface keeps.
    static Ref<ResTempData> createResData();
    /// For what goes at the next change of scene.
    static Ref<ResTempData> createDeleteData();

    // Making objects.
    /// At the top of the scene, where the original is in the world.
    static Ref<SceneObject> copy(const Ref<SceneObject>& object) { return object->copy(nullptr, true); }
    static Ref<SceneObject> copyAndAdd(const Ref<SceneObject>& object, const Ref<Transform>& parent) {
        return object->copy(parent);
    }
    /// On a new object below `parent`, at the origin of the world.
    static Ref<Component> createSceneObject(const Ref<SceneObject>& parent, const std::string& className);
    /// None, with an error in the log, when there is no such class.
    static Ref<Component> addSceneObjectComponent(const Ref<SceneObject>& object, const std::string& className);
    static Ref<SceneObject> createDontDestroySceneObject();

    // The tree.
    /// Puts an object below another, where it keeps its local placement, or loses it with `inited`.
    static void addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited);
    /// A direct child by name, or one at a "/" path; none when absent.
    static Ref<Transform> findChild(const Ref<Transform>& current, const std::string& name) {
        return current->find(name);
    }
    /// The first at any depth, itself included.
    static Ref<Transform> findChildByName(const Ref<Transform>& current, const std::string& name);
    /// Drawn last among its siblings.
    static void BringForward(const Ref<SceneObject>& object) { object->transform().moveToLast(); }
    /// Drawn directly after a sibling.
    static void BringForwardInsert(const Ref<SceneObject>& object, const Ref<SceneObject>& top);
    /// The names from the root down, joined by "/".
    static std::string GetSceneObjectPath(const Ref<Transform>& node) { return node->sceneObject().path(); }
    /// In an ordinary window: dialogs and what else lies on top don't count.
    static bool isInPopwin(const Ref<SceneObject>& object);
    static Ref<Transform> getDragRoot();
    static Ref<SceneObject> GetTopContainerSceneObject();
    // What waits for its destruction.
    static void disposeDelobs();
    static void hideAllDelobs();

    // What shows.
    /// Of itself and all below.
    static void setAllChildLayer(const Ref<SceneObject>& object, std::int32_t layer);
    static void setAllChildVisible(const Ref<Transform>& node, bool visible);
    // By the alpha of everything that is drawn below.
    static void showUI(const Ref<Transform>& node) { setRenderAlpha(*node, 1); }
    static void hideUI(const Ref<Transform>& node) { setRenderAlpha(*node, 0); }

    // Sizes and places.
    /// `a` takes the local placement of `b`.
    static void copySceneObjectInfo(const Ref<SceneObject>& a, const Ref<SceneObject>& b);
    /// `a` takes the place and rotation that `b` has in the world.
    static void copySceneObjectInfo(const Ref<Transform>& a, const Ref<Transform>& b);
    /// Of its widget; nothing without one.
    static Vector2 getSpriteSize(const Ref<SceneObject>& object);
    static void setUIPanelSize(const Ref<DorvoPanel>& panel, Vector2 size);
    // Of children that are panels, in a column or a row. The last one says how thick that is.
    static Vector2 getSpriteSizeInVertical(const Ref<Transform>& node) { return sizeInLine(*node, 1, false); }
    static Vector2 getSpriteSizeInHorizontal(const Ref<Transform>& node, bool onlyShown) {
        return sizeInLine(*node, 0, onlyShown);
    }
    /// Where the UI's camera sees a point of the world, in design units from the middle.
    static Vector3 getSceneobjectScreenPoint(Vector3 worldPosition);
    /// So far from `start` towards `end`.
    static Vector3 GetBetweenPoint(Vector3 start, Vector3 end, float distance);
    static bool IsUniform(Vector3 scale);
    static bool IsPointerOverUIObject(Vector2 screenPoint);

    // Pictures.
    static Ref<Texture2D> captureScreen();
    /// None of none, and of one without pixels.
    static Ref<Texture2D> copyTexture2DTF(const Ref<Texture2D>& texture, Texture2D::Format format);
    static Ref<Texture2D> copyTexture2D(const Ref<Texture2D>& texture) {
        return copyTexture2DTF(texture, Texture2D::Format::argb4444);
    }
    /// Once: has the system font draw the commonest characters ahead.
    static void FixBrokenWord();

    // For finding faults.
    /// Counts the objects of a tree and the framework's components on them.
    static void statisticsSceneObject(const Ref<SceneObject>& root);
    static void printAllBundle(const Ref<AssetPackage>& package);
    static inline std::int32_t sceneobjectTotal = 0, sceneobjectCodeTotal = 0;

private:
    static void setRenderAlpha(const Transform& node, float alpha);
    static Vector2 sizeInLine(const Transform& node, int axis, bool onlyShown);

    static inline std::string chineseTxt;
};

}  // namespace dorvo
