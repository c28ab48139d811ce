/*
 * Offers static helpers to the interface's code and, through the class description at the end, to
 * scripts. Most work directly on the objects they are given; others reach the shared root, camera
 * and pop-up manager, which have to exist by then. Those that change or destroy children walk a
 * copy of the child list. State is kept in three places only: the two totals of the last count and
 * the text of characters that were prepared for the font.
 */
#include "ui/DorvoUITools.h"

#include <algorithm>
#include <cmath>

#include "config/DorvoCore.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/text/TextGenerator.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/events/EventSystem.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/ResTempData.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoUIRoot.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

Ref<ResTempData> requestIn(const char* scene) {
    Ref<ResTempData> request = create<ResTempData>();
    request->scene = scene;
    return request;
}

/// As they are now: what is done to one may change the list.
std::vector<Ref<SceneObject>> childrenOf(const Transform& node) {
    std::vector<Ref<SceneObject>> children;
    for (std::int32_t i = 0; i < node.childCount(); ++i) children.push_back(node.child(i)->owner());
    return children;
}

// The tolerance grows with the values: 1000 and 1000.0005 count as equal, as 0.001 is allowed
// there, while 0 and a tiny number don't. Two zeros do, because the comparison includes the limit.
bool isAbout(float a, float b) { return std::abs(a - b) <= 1e-6f * std::max(std::abs(a), std::abs(b)); }

}  // namespace

Ref<ResTempData> DorvoUITools::createResData() { return requestIn(DorvoSceneEnum::scene50); }
Ref<ResTempData> DorvoUITools::createDeleteData() { return requestIn(DorvoSceneEnum::scene70); }

Ref<Component> DorvoUITools::createSceneObject(const Ref<SceneObject>& parent, const std::string& className) {
    Ref<SceneObject> object = SceneObject::make();
    object->transform().setParent(Ref<Transform>(&parent->transform()), true);
    // The object is already in the tree when the class is looked up, so it stays below the parent
    // even if the answer is none.
    return addSceneObjectComponent(object, className);
}

Ref<Component> DorvoUITools::addSceneObjectComponent(const Ref<SceneObject>& object, const std::string& className) {
    if (const ClassInfo* info = ClassRegistry::find(className)) return object->add(*info);
    DorvoDebug::LogError("there is no component class", className);
    return nullptr;
}

Ref<SceneObject> DorvoUITools::createDontDestroySceneObject() {
    Ref<SceneObject> object = SceneObject::make();
    object->keepAcrossScenes();
    return object;
}

void DorvoUITools::addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited) {
    Transform& transform = child->transform();
    transform.setParent(parent);
    // Without `inited` the child keeps its local values, which now count from the new parent.
    if (!inited) return;
    transform.setLocalPosition(Vector3(0));
    transform.setLocalScale(Vector3(1));
    // The identity rotation; w comes first.
    transform.setLocalRotation({1, 0, 0, 0});
}

Ref<Transform> DorvoUITools::findChildByName(const Ref<Transform>& current, const std::string& name) {
    Ref<Transform> found;
    current->sceneObject().visit([&](const SceneObject& object) {
        // Testing `found` here as well keeps the first match, even if the walk goes on to other
        // branches after it was told to stop.
        if (!found && object.name() == name) found = Ref<Transform>(&object.transform());
        return !found;
    });
    return found;
}

void DorvoUITools::BringForwardInsert(const Ref<SceneObject>& object, const Ref<SceneObject>& top) {
    if (!object || !top) return;
    std::int32_t place = top->transform().siblingIndex();
    // One that comes from before it leaves a gap there.
    bool comesFromBefore =
        object->transform().parent() == top->transform().parent() && object->transform().siblingIndex() <= place;
    // With `top` at 3, an object from place 1 goes to 3, since `top` itself slides down to 2. One
    // from place 5 or from another parent goes to 4. If both are the same object, it stays where
    // it is.
    object->transform().setSiblingIndex(comesFromBefore ? place : place + 1);
}

// Climbs from the parent, so the object's own name plays no part. Whichever of the two names comes
// first on the way up decides; a tree that has neither gives false.
bool DorvoUITools::isInPopwin(const Ref<SceneObject>& object) {
    for (Ref<Transform> above = object->transform().parent(); above; above = above->parent()) {
        if (above->sceneObject().name() == "popwinContainer") return true;
        if (above->sceneObject().name() == "UI Root") break;
    }
    return false;
}

Ref<Transform> DorvoUITools::getDragRoot() { return DorvoCore::uiRoot->getTransform(); }

// Empty as long as the pop-up manager has no top container.
Ref<SceneObject> DorvoUITools::GetTopContainerSceneObject() {
    const Ref<DorvoPanel>& container = DorvoPopupwinManager::Instance()->getTopContainerComp();
    return container ? container->owner() : nullptr;
}

void DorvoUITools::disposeDelobs() {
    for (const Ref<SceneObject>& child : childrenOf(*DorvoCore::getdelObjs())) child->destroy();
}

void DorvoUITools::hideAllDelobs() { setAllChildVisible(DorvoCore::getdelObjs(), false); }

// Goes down the whole tree by calling itself for each child; an empty reference ends that branch.
void DorvoUITools::setAllChildLayer(const Ref<SceneObject>& object, std::int32_t layer) {
    if (!object) return;
    object->setLayer(layer);
    for (const Ref<SceneObject>& child : childrenOf(object->transform())) setAllChildLayer(child, layer);
}

// Switches the direct children only. The node itself and whatever lies deeper aren't touched here.
void DorvoUITools::setAllChildVisible(const Ref<Transform>& node, bool visible) {
    if (!node) return;
    for (const Ref<SceneObject>& child : childrenOf(*node))
        if (child) child->setActive(visible);
}

// Sets the alpha of the renderers and not that of the graphics' colours, which
// DorvoPanel::setAlpha writes. Showing again always means an alpha of 1, whatever a renderer had
// before it was hidden.
void DorvoUITools::setRenderAlpha(const Transform& node, float alpha) {
    for (const Ref<CanvasRenderer>& renderer : node.sceneObject().getBelow<CanvasRenderer>(true))
        renderer->setAlpha(alpha);
}

void DorvoUITools::copySceneObjectInfo(const Ref<SceneObject>& a, const Ref<SceneObject>& b) {
    a->transform().setLocalPosition(b->transform().localPosition());
    a->transform().setLocalScale(b->transform().localScale());
    a->transform().setLocalRotation(b->transform().localRotation());
}

// Unlike the form for scene objects, this one leaves the scale alone.
void DorvoUITools::copySceneObjectInfo(const Ref<Transform>& a, const Ref<Transform>& b) {
    a->setPosition(b->position());
    a->setRotation(b->rotation());
}

Vector2 DorvoUITools::getSpriteSize(const Ref<SceneObject>& object) {
    DorvoComponent* widget = object->get<DorvoComponent>();
    return widget ? widget->getSize() : Vector2(0);
}

void DorvoUITools::setUIPanelSize(const Ref<DorvoPanel>& panel, Vector2 size) { panel->setSize(size); }

// Adds up the sizes along `axis`, 0 for x and 1 for y, and takes the other side from the last
// child that counts. In a column, children of 100 by 20 and 80 by 30 give 80 by 50. Each child
// that counts must carry a DorvoPanel; with no such child the result is zero.
Vector2 DorvoUITools::sizeInLine(const Transform& node, int axis, bool onlyShown) {
    Vector2 all(0);
    for (const Ref<SceneObject>& child : childrenOf(node)) {
        // A child that is being destroyed can still be in the list but should take no room.
        if (child->isDying() || (onlyShown && !child->isActiveInHierarchy())) continue;
        Vector2 size = Ref<DorvoPanel>(child->get<DorvoPanel>())->getSize();
        all[axis] += size[axis];
        all[1 - axis] = size[1 - axis];
    }
    return all;
}

// The viewport runs from 0 to 1, so taking off a half moves the origin to the middle. At a
// reference resolution of 640 by 1136, a point seen at (0.75, 0.5) becomes (160, 0). The depth is
// dropped.
Vector3 DorvoUITools::getSceneobjectScreenPoint(Vector3 worldPosition) {
    Vector2 seen(DorvoCore::uiCamera->worldToViewport(worldPosition));
    return {(seen - 0.5f) * DorvoCore::uiRoot->getCanvsScaler()->referenceResolution(), 0};
}

// The distance isn't limited to the stretch between the points: from 0 to 10 along x, 4 gives 4
// and 15 gives 15, beyond the end; a negative one leads away from it. Points that coincide have no
// direction, so the start is returned and a division by zero avoided.
Vector3 DorvoUITools::GetBetweenPoint(Vector3 start, Vector3 end, float distance) {
    float apart = glm::distance(start, end);
    return apart > 0 ? start + (end - start) / apart * distance : start;
}

bool DorvoUITools::IsUniform(Vector3 scale) { return isAbout(scale.x, scale.y) && isAbout(scale.x, scale.z); }

bool DorvoUITools::IsPointerOverUIObject(Vector2 screenPoint) { return EventSystem::objectAt(screenPoint) != nullptr; }

Ref<Texture2D> DorvoUITools::captureScreen() {
    // Four bits a channel halve the memory that eight would take, at the price of only sixteen
    // steps for each.
    Ref<Texture2D> shot = create<Texture2D>(Screen::width(), Screen::height(), Texture2D::Format::argb4444);
    shot->readPixels({0, 0, static_cast<float>(Screen::width()), static_cast<float>(Screen::height())}, 0, 0);
    shot->apply();
    return shot;
}

Ref<Texture2D> DorvoUITools::copyTexture2DTF(const Ref<Texture2D>& texture, Texture2D::Format format) {
    if (!texture || texture->width() == 0 || texture->height() == 0) return nullptr;
    // The copy has the size of its source; only the format may differ.
    Ref<Texture2D> copied = create<Texture2D>(texture->width(), texture->height(), format);
    copied->setPixels(texture->pixels());
    copied->apply();
    return copied;
}

// A text that isn't empty marks the work as done. If the asset is missing the mark isn't set, and
// the next call tries again. The system font should be set before the first successful load,
// because later calls return before they reach it.
void DorvoUITools::FixBrokenWord() {
    if (!chineseTxt.empty()) return;
    Ref<TextAsset> characters = Resources::load<TextAsset>("config/fontTxt");
    if (!characters) return DorvoDebug::LogWarning("config/fontTxt is missing");
    chineseTxt = characters->text();
    log::information("font>" + std::to_string(text::length(chineseTxt)));
    if (DorvoLuaIO::sysFont) DorvoLuaIO::sysFont->prepare(chineseTxt, TextSettings().size);
}

void DorvoUITools::statisticsSceneObject(const Ref<SceneObject>& root) {
    // The totals are static and belong to the last count alone, so they start from zero each time.
    sceneobjectTotal = sceneobjectCodeTotal = 0;
    root->visit([](const SceneObject& object) {
        ++sceneobjectTotal;
        // The comparison counts as 1 or 0. An object with one component of the module "Engine" and
        // two of others adds 1 to the first total and 2 to the second.
        for (const Ref<Component>& component : object.getAll<Component>())
            sceneobjectCodeTotal += component->classInfo().module != "Engine";
        // Keeps the walk going through the whole tree.
        return true;
    });
}

// Loads each entry just to print its name, which can be slow for a large package. Entries that
// don't load as a scene object are passed over.
void DorvoUITools::printAllBundle(const Ref<AssetPackage>& package) {
    for (const std::string& name : package->names())
        if (Ref<SceneObject> object = package->load<SceneObject>(name)) DorvoDebug::Log("+++", object->name());
}

void DorvoUITools::describe(ClassOf<DorvoUITools>& it) {
    it.extends<Object>();
    it.constructor();
    it.variable("sceneobjectTotal", &sceneobjectTotal);
    it.variable("sceneobjectCodeTotal", &sceneobjectCodeTotal);
    it.function("createResData", &createResData);
    it.function("createDeleteData", &createDeleteData);
    it.function("copy", &copy);
    it.function("copyAndAdd", &copyAndAdd);
    it.function("createSceneObject", &createSceneObject);
    it.function("addSceneObjectComponent", &addSceneObjectComponent);
    it.function("createDontDestroySceneObject", &createDontDestroySceneObject);
    it.function("addChild", &addChild);
    // Takes the parent as a scene object and passes its transform on. The plus sign turns the
    // lambda into a plain function pointer.
    it.function(
        "addChild", +[](Ref<SceneObject> child, SceneObject& parent, bool inited) {
            addChild(child, Ref<Transform>(&parent.transform()), inited);
        });
    it.function("findChild", &findChild);
    it.function("findChildByName", &findChildByName);
    it.function("getChildCount", +[](Transform& node) { return node.childCount(); });
    it.function("BringForward", &BringForward);
    it.function("BringForwardInsert", &BringForwardInsert);
    it.function("GetSceneObjectPath", &GetSceneObjectPath);
    it.function("isInPopwin", &isInPopwin);
    it.function("getDragRoot", &getDragRoot);
    it.function("GetTopContainerSceneObject", &GetTopContainerSceneObject);
    it.function("disposeDelobs", &disposeDelobs);
    it.function("hideAllDelobs", &hideAllDelobs);
    it.function("setAllChildLayer", &setAllChildLayer);
    it.function("setAllChildVisible", &setAllChildVisible);
    it.function(
        "setAllChildVisible",
        +[](SceneObject& object, bool visible) { setAllChildVisible(Ref<Transform>(&object.transform()), visible); });
    it.function("showUI", &showUI);
    it.function("hideUI", &hideUI);
    // The name alone would be ambiguous between the two forms, so each lambda picks one by the
    // types of its parameters.
    it.function("copySceneObjectInfo", +[](Ref<SceneObject> a, Ref<SceneObject> b) { copySceneObjectInfo(a, b); });
    it.function("copySceneObjectInfo", +[](Ref<Transform> a, Ref<Transform> b) { copySceneObjectInfo(a, b); });
    it.function("getSpriteSize", &getSpriteSize);
    it.function("setUIPanelSize", &setUIPanelSize);
    it.function(
        "setUIPanelSize",
        +[](Ref<DorvoPanel> panel, float width, float height) { setUIPanelSize(panel, {width, height}); });
    it.function("getSpriteSizeInVertical", &getSpriteSizeInVertical);
    it.function("getSpriteSizeInHorizontal", &getSpriteSizeInHorizontal);
    it.function("getSceneobjectScreenPoint", &getSceneobjectScreenPoint);
    it.function("GetBetweenPoint", &GetBetweenPoint);
    it.function("IsPointerOverUIObject", &IsPointerOverUIObject);
    it.function("captureScreen", &captureScreen);
    it.function("copyTexture2D", &copyTexture2D);
    it.function("copyTexture2DTF", &copyTexture2DTF);
    it.function("FixBrokenWord", &FixBrokenWord);
    it.function("statisticsSceneObject", &statisticsSceneObject);
    it.function("printAllBundle", &printAllBundle);
    // Scripts still call these, which have nothing to do.
    it.function("AdjustDepth", +[](Ref<SceneObject>, std::int32_t) {});
    // Gives the position back unchanged, so that scripts can go on using the result.
    it.function("screenToUiPoint", +[](Ref<SceneObject>, Vector3 position) { return position; });
    it.function("getHeight", +[] { return 0; });
}
DORVO_CLASS(DorvoUITools);

}  // namespace dorvo
