#include "scene/DorvoCamera.h"

#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"

namespace dorvo {
namespace {

Ref<SceneObject> objectAbove(const Transform& transform) {
    return transform.parent() ? transform.parent()->owner() : nullptr;
}

}  // namespace

std::int32_t DorvoCamera::camTotal = 0;
std::vector<Ref<Camera>> DorvoCamera::cams;

void DorvoCamera::onCreated() {
    camIndex = ++camTotal;
    cam = Ref<Camera>(sceneObject().get<Camera>());
    if (!cam) return;
    if (ui || battle || popScene) cam->clear = Camera::Clear::nothing;
    if (ui) DorvoCore::uiCamera = cam;
    if (renderCam1) DorvoCore::renderCam1 = cam;
    if (renderCam2) DorvoCore::renderCam2 = cam;
    if (renderCam3) DorvoCore::renderCam3 = cam;
    if (popScene) DorvoCore::popSceneCam = cam;
    if (battle) {
        DorvoCore::battleMiddleCam = cam;
        DorvoCore::battleMiddleCam2 = Ref<DorvoCamera>(this);
        if (!DorvoCore::battleCamContainer) DorvoCore::battleCamContainer = objectAbove(transform());
        if (!DorvoCore::battleCamContainerBase && DorvoCore::battleCamContainer)
            DorvoCore::battleCamContainerBase = objectAbove(DorvoCore::battleCamContainer->transform());
        if (!DorvoCore::battleCamAir) DorvoCore::battleCamAir = transform().find("air");
        if (Ref<Transform> first = transform().child(0)) first->sceneObject().destroy();
    }
    if (trail) {
        DorvoCore::trailCam = cam;
        DorvoCore::trailObj = SceneObject::find("Trail");
        if (DorvoCore::trailObj) DorvoCore::trailObj->setActive(false);
        sceneObject().setActive(false);
    }
    if (!ui) cam->setEnabled(false);
    cam->occlusionCulling = false;
    add(cam);
}

void DorvoCamera::add(const Ref<Camera>& camera) { cams.push_back(camera); }

bool DorvoCamera::checkCamEnabled() {
    for (const Ref<Camera>& camera : cams)
        if (camera && camera != DorvoCore::uiCamera && camera->isEnabled() && camera->sceneObject().isActive()) return true;
    return false;
}

std::vector<std::string> DorvoCamera::logCache() {
    std::vector<std::string> lines;
    for (const Ref<Camera>& camera : cams)
        if (camera) lines.push_back("---- " + camera->sceneObject().name() + "------");
    return lines;
}

void DorvoCamera::setAllRenderCam(bool on) {
    for (const Ref<Camera>& camera : {DorvoCore::renderCam1, DorvoCore::renderCam2, DorvoCore::renderCam3})
        if (camera && (!on || camera->transform().childCount() > 0)) camera->setEnabled(on);
}

void DorvoCamera::describe(ClassOf<DorvoCamera>& it) {
    it.extends<DorvoBehaviour>();
    it.field("ui", &DorvoCamera::ui);
    it.field("battle", &DorvoCamera::battle);
    it.field("trail", &DorvoCamera::trail);
    it.field("popScene", &DorvoCamera::popScene);
    it.field("renderCam1", &DorvoCamera::renderCam1);
    it.field("renderCam2", &DorvoCamera::renderCam2);
    it.field("renderCam3", &DorvoCamera::renderCam3);
    it.property("camIndex", &DorvoCamera::camIndex);
    it.variable("camTotal", &DorvoCamera::camTotal);
    it.variable("cams", &DorvoCamera::cams);
    it.function("logCache", &logCache);
    it.function("checkCamEnabled", &checkCamEnabled);
    it.function("setAllRenderCam", &setAllRenderCam);
}
DORVO_CLASS(DorvoCamera);

}  // namespace dorvo
