/*
 * Builds the three pop-up layers, each a container with its own mask, and keeps them in drawing
 * order. `build` has to run before a mask is placed; `restoreOrder` does nothing until then, and
 * `containerOf` gives null. Windows are sorted into layers by their request, and masks are then
 * moved among them.
 */
#include "ui/popups/PopupLayers.h"

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/ui/Canvas.h"
#include "ui/DorvoUIRoot.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopwinSort.h"

namespace dorvo {
namespace {

/// In front of the effects of any window, and behind the blocks at the screen's edges. The numbers between are for what
/// a dialog shows in front of itself.
constexpr std::int32_t dialogOrder = 990;

// The prefab must carry a panel with a child named "Texture", since neither is checked; a canvas
// is optional.
PopupLayers::Layer addLayer(const Ref<Transform>& root, const std::string& name) {
    Ref<SceneObject> object = Resources::load<SceneObject>("dorvo/container/popupContainer")->copy(root);
    object->setName(name);
    if (auto* canvas = object->get<Canvas>()) canvas->separatesChildren = true;
    Ref<DorvoPanel> container(object->get<DorvoPanel>());
    Ref<DorvoPanel> mask = container->findDorvoChild<DorvoPanel>("Texture");
    mask->forceHide();
    return {container, mask};
}

/// A game's own loading screen needn't have a canvas, but without one it would lie behind all windows.
void givePlace(SceneObject& loading, const Canvas& tools) {
    // A screen that has a canvas keeps its own settings, which also makes repeated calls harmless.
    if (loading.get<Canvas>()) return;
    Ref<Canvas> canvas = loading.add<Canvas>();
    canvas->setOverridesSorting(true);
    canvas->setSortingOrder(tools.sortingOrder());
}

}  // namespace

void PopupLayers::build(const Ref<Transform>& root) {
    // A second call would otherwise add a second set of layers and lose hold of the windows in the
    // first.
    if (windows.container) return;
    windows = addLayer(root, "popwinContainer");
    if (Ref<Transform> old = root->find("topCont")) old->sceneObject().destroy();
    tools = addLayer(root, "topContainer");
    dialogs = addLayer(root, "confirmPopContainer");
    if (auto* canvas = dialogs.container->sceneObject().get<Canvas>()) canvas->setSortingOrder(dialogOrder);
}

void PopupLayers::restoreOrder() const {
    if (!windows.container) return;
    const Ref<DorvoUIRoot>& root = DorvoUIRoot::Instance();
    const Ref<Transform> loading = windows.container->transform().parent()->find("uiLoading(Clone)");
    if (const auto* canvas = tools.container->sceneObject().get<Canvas>(); canvas && loading)
        givePlace(loading->sceneObject(), *canvas);
    std::vector<Ref<Transform>> layers{root && root->sceneContainer ? root->sceneContainer->rectTransform() : nullptr,
                                       windows.container->getTransform(), tools.container->getTransform(), loading,
                                       dialogs.container->getTransform()};
    // A missing layer counts as index 0. With no loading screen, the entry after the tools
    // therefore looks out of order, and the layers are moved even if they stood right.
    auto place = [](const Ref<Transform>& layer) { return layer ? layer->siblingIndex() : 0; };
    // Indices 0, 1, 2, 3, 4 are left alone; 0, 2, 1, 3, 4 are not. Moving each layer to the end in
    // list order then yields that order, whatever it was before.
    if (std::ranges::adjacent_find(layers, std::greater_equal(), place) == layers.end()) return;
    for (const Ref<Transform>& layer : layers)
        if (layer) layer->moveToLast();
}

Ref<Transform> PopupLayers::containerOf(const DorvoPopupwinData& request) const {
    // A window that is `isTop` shares the dialogs' container, although `maskOf` still gives it the
    // windows' mask.
    const Ref<DorvoPanel>& container = request.isConfirm || request.isTop ? dialogs.container : windows.container;
    return container ? container->getTransform() : nullptr;
}

const Ref<DorvoPanel>& PopupLayers::maskOf(const DorvoPopupwin& window) const {
    return window.isConfirm ? dialogs.mask : windows.mask;
}

void PopupLayers::putMaskBelow(DorvoPopupwin& window) const {
    const Ref<DorvoPanel>& mask = maskOf(window);
    mask->forceShow();
    mask->setAlpha(window.modelContainerAlpha);
    DorvoPopwinSort::sortModelContianer(mask, window.panel());
    // The mask must be last before it takes the window's index. From mask, A, B it would otherwise
    // leave its place, B would slip from 2 to 1, and the mask put at 2 would cover it. From A, B,
    // mask it goes to 1, directly below B.
    mask->bringToTop();
    // Indices compare only under one parent. For a top window the mask stays last in the windows'
    // container, above the ordinary windows.
    if (mask->transform().parent() == window.transform().parent())
        mask->transform().setSiblingIndex(window.transform().siblingIndex());
}

}  // namespace dorvo
