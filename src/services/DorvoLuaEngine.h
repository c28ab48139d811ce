#pragma once
#include "engine/object/FirstUse.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class AssetPackage;
class Sprite;
class Texture2D;

/// Helps the scripts with the engine: finds widgets and binds them to their pop-up, makes sprites, composes pictures.
class DorvoLuaEngine : public Object {
public:
    static void describe(ClassOf<DorvoLuaEngine>& it);

    /// Copies every public field that the source's class has.
    static void copyClassAttris(const Ref<Component>& source, const Ref<Component>& target);
    /// The widget of a class on a child; none when there is none.
    static Ref<Component> getComp(const Ref<Transform>& transform, const std::string& child,
                                  const std::string& className);
    /// The same, and it belongs to the pop-up from now on.
    static Ref<Component> getCompAndBindPop(const Ref<Transform>& transform, const std::string& child,
                                            const std::string& className, const std::string& popSign);
    static Ref<Component> getNextCompAndBindPop(const Ref<Transform>& transform, const std::string& first,
                                                const std::string& second, const std::string& className,
                                                const std::string& popSign);
    /// Makes a silent copy of every effect in a package, out of sight, so that the first real one is quick.
    static void LoadAllAssets(const Ref<AssetPackage>& package);
    /// Destroys an object with the materials of its renderers.
    static void destroySceneObject(const Ref<SceneObject>& object);

    static Ref<Sprite> GetSprite(const Ref<Object>& picture);
    static Ref<Sprite> CreateSprite(const Ref<Texture2D>& texture);
    static const Ref<Sprite>& GetEmptySprite();

    /// Draws up to seven layers over a base of 512 by 512 colours, row by row from the bottom. A layer is a picture and
    /// where it goes: "dx|dy|sx|sy|w|h", counted from the top left. Every call answers the same texture.
    static Ref<Texture2D> CreateTexture2(const Arguments& layersAndBase);

    static bool flag1;                              // children are found by name, not by path
    static float offsetAlpha;                       // what is more transparent isn't drawn
    static FirstUse<Texture2D> Control1, Control2;  // the base of the picture, and the picture
};

}  // namespace dorvo
