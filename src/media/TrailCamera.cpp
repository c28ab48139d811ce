/*
 * Switches the trail camera and the trail object on and off together, and sends the finished
 * picture to the app as an event.
 */
#include "media/TrailCamera.h"

#include "config/DorvoCore.h"
#include "core/DorvoBehaviour.h"
#include "engine/drawing/Camera.h"
#include "media/DrawLine.h"

namespace dorvo {
namespace {

void setRunning(bool running) {
    // Both must be there, or neither is touched.
    if (!DorvoCore::trailCam || !DorvoCore::trailObj) return;
    DorvoCore::trailCam->sceneObject().setActive(running);
    DorvoCore::trailCam->setEnabled(running);
    DorvoCore::trailObj->setActive(running);
}

}  // namespace

void TrailCamera::open() { setRunning(true); }

void TrailCamera::close() {
    // Before the switch, while the texture is still on the camera.
    if (auto* line = DorvoCore::trailObj ? DorvoCore::trailObj->get<DrawLine>() : nullptr) line->release();
    setRunning(false);
}

void TrailCamera::sendPicture(const Bytes& picture) {
    // Listeners run while the camera is still on.
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>("OnSendTrailTextureEvent", picture));
    setRunning(false);
}

}  // namespace dorvo
