/*
 * Hands the camera of the root's canvas to the canvas on its own object, provided both exist at
 * creation.
 */
#include "ui/DorvoTouchUI.h"

#include "engine/ui/Canvas.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {

void DorvoTouchUI::onCreated() {
    Canvas* own = sceneObject().get<Canvas>();
    if (own && DorvoUIRoot::uiCanvas) own->setCamera(DorvoUIRoot::uiCanvas->camera());
}

DORVO_CLASS(DorvoTouchUI);

}  // namespace dorvo
