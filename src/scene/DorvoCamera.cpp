/*
 * Puts a scene's camera into the slots of DorvoCore that its flags ask for, and sets it up for
 * those parts in onCreated(). The static functions then work on these slots and on the shared list
 * `cams`: they tell whether a 3D scene draws, switch the render cameras, and clear the target
 * after the UI camera. The radial blur is separate from that; add_RadialBlur() has to come first,
 * and update_RadialBlue() moves it on by one step a call.
 */
#include "scene/DorvoCamera.h"

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "effects/RadialBlur.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/frame/AfterRender.h"
#include "engine/drawing/renderers/Skybox.h"
#include "engine/scene/GetOrAdd.h"
#include "scene/DorvoCameraUtils.h"
#include "scene/controls/CameraShake.h"

namespace dorvo {
namespace {

Ref<SceneObject> objectAbove(const Transform& transform) {
    return transform.parent() ? transform.parent()->owner() : nullptr;
}

}  // namespace

std::int32_t DorvoCamera::camTotal = 0;
std::vector<Ref<Camera>> DorvoCamera::cams;

void DorvoCamera::onCreated() {
    // The first gets 1. The number is used up even when the object has no Camera and the rest is
    // skipped.
    camIndex = ++camTotal;
    cam = Ref<Camera>(sceneObject().get<Camera>());
    if (!cam) return;
    setCameraAdjust(cam);
    // These draw over what is already in the target, so they mustn't wipe it.
    if (ui || battle || popScene) cam->clear = Camera::Clear::nothing;
    // The camera slots go to the latest: a second camera with the same flag replaces the first.
    if (ui) DorvoCore::uiCamera = cam;
    if (renderCam1) DorvoCore::renderCam1 = cam;
    if (renderCam2) DorvoCore::renderCam2 = cam;
    if (renderCam3) DorvoCore::renderCam3 = cam;
    if (renderCam3) cam->fieldOfView = 30;
    if (popScene) DorvoCore::popSceneCam = cam;
    if (battle) becomeBattleCamera();
    if (trail) becomeTrailCamera();
    if (!ui) cam->setEnabled(false);
    cam->occlusionCulling = false;
    add(cam);
    if (Skybox* sky = sceneObject().get<Skybox>()) sky->destroy();
}

void DorvoCamera::becomeBattleCamera() {
    DorvoCore::battleMiddleCam = cam;
    DorvoCore::battleMiddleCam2 = Ref<DorvoCamera>(this);
    DorvoCore::battleMiddleCamAnim = sceneObject().get<Animator>();
    Ref<SceneObject> container = objectAbove(transform());
    // Unlike the camera slots, the containers and "air" are only filled while empty, so a later
    // battle camera leaves them as they are.
    if (!DorvoCore::battleCamContainer) DorvoCore::battleCamContainer = container;
    if (!DorvoCore::battleCamContainerBase && container)
        DorvoCore::battleCamContainerBase = objectAbove(container->transform());
    if (!DorvoCore::battleCamAir) DorvoCore::battleCamAir = transform().find("air");
    if (Ref<Transform> first = transform().child(0)) first->sceneObject().destroy();
    // The shake is put in place but stays off until something enables it.
    getOrAdd<CameraShake>(sceneObject())->setEnabled(false);
}

void DorvoCamera::becomeTrailCamera() {
    DorvoCore::trailCam = cam;
    if (!DorvoCore::trailObj) DorvoCore::trailObj = SceneObject::find("Trail");
    if (DorvoCore::trailObj) DorvoCore::trailObj->setActive(false);
    // Switches off the whole object, not just the camera, so enabling the camera alone doesn't
    // make it draw.
    sceneObject().setActive(false);
}

void DorvoCamera::setCameraAdjust(const Ref<Camera>& camera) {
    if (!camera || !DorvoCameraUtils::isLetterboxed()) return;
    float bars = DorvoCameraUtils::posY() / Screen::height();
    // On 1024x768 posY() is about 85.3, so `bars` is 0.111. The viewport starts at 0.056 and is
    // 0.889 high, which is 1024 by 682.7 pixels, or 3:2.
    camera->setViewport({0, bars / 2, 1, 1 - bars});
}

void DorvoCamera::add(const Ref<Camera>& camera) {
    std::erase_if(cams, [](const Ref<Camera>& one) { return !one; });  // or each scene would leave its own behind
    cams.push_back(camera);
}

bool DorvoCamera::checkCamEnabled() {
    // Both tests are needed, as an enabled camera on an inactive object doesn't draw.
    for (const Ref<Camera>& camera : cams)
        if (camera && camera != DorvoCore::uiCamera && camera->isEnabled() && camera->sceneObject().isActive())
            return true;
    return false;
}

std::vector<std::string> DorvoCamera::logCache() {
    std::vector<std::string> lines;
    for (const Ref<Camera>& camera : cams)
        if (camera) lines.push_back("---- " + camera->sceneObject().name() + "------");
    return lines;
}

void DorvoCamera::setAllRenderCam(bool on) {
    // Children matter only for switching on. A camera that has lost its children since still goes
    // off.
    for (const Ref<Camera>& camera : {DorvoCore::renderCam1, DorvoCore::renderCam2, DorvoCore::renderCam3})
        if (camera && (!on || camera->transform().childCount() > 0)) camera->setEnabled(on);
}

void DorvoCamera::setEnableDorvoCameraClear(bool enabled) {
    // The flag only answers enableDorvoCameraClear(); the clearing itself depends on the callback
    // being registered.
    m_enableDorvoCameraClear = enabled;
    if (enabled)
        AfterRender::add(&OnUICameraPostRender);
    else
        AfterRender::remove(&OnUICameraPostRender);
}

void DorvoCamera::OnUICameraPostRender(const Ref<Camera>& camera) {
    // The callback gets other cameras too, and they are ignored. With the default settings only
    // the depth is cleared and the colours stay.
    if (camera == DorvoCore::uiCamera)
        AfterRender::clearTarget(bClearDepth, bClearColor ? std::optional(clearColor) : std::nullopt);
}

void DorvoCamera::add_RadialBlur(float cutOff) {
    // Made once and then reused, since remove_RadialBlue() only disables it.
    if (!radBlue_) radBlue_ = getOrAdd<RadialBlur>(sceneObject());
    radBlue_->cutOff = cutOff;
    radBlue_->sampleDistance = radBlue_->sampleStrength = 0;
    radBlue_->setEnabled(true);
}

void DorvoCamera::update_RadialBlue() {
    if (!radBlue_ || !radBlue_->isEnabled()) return;
    // At a target of 60 frames a second, 1.8 seconds make 108 steps, of about 0.0032 in distance
    // and 0.028 in strength. The lower limit of 1 prevents a division by zero when the time is 0.
    // Steps are counted in calls, so at a lower real frame rate the blur takes longer.
    float frames = std::max(radBlue_time * DorvoEngConfig::targetFrameRate, 1.0f);
    // The test comes before the step, so a value may end up to one step above its maximum.
    if (radBlue_->sampleDistance <= radBlue_maxDist) radBlue_->sampleDistance += radBlue_maxDist / frames;
    if (radBlue_->sampleStrength <= radBlue_strength) radBlue_->sampleStrength += radBlue_strength / frames;
}

void DorvoCamera::remove_RadialBlue() {
    if (radBlue_) radBlue_->setEnabled(false);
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
    it.operation("onCreated", &DorvoCamera::onCreated);
    // setCameraAdjust() is static; the lambda drops the instance so that it can be called on one
    // as well.
    it.operation("setCameraAdjust", +[](DorvoCamera&, Ref<Camera> camera) { setCameraAdjust(camera); });
    it.variable("bClearDepth", &bClearDepth);
    it.variable("bClearColor", &bClearColor);
    it.variable("clearColor", &clearColor);
    it.staticProperty("enableDorvoCameraClear", &enableDorvoCameraClear, &setEnableDorvoCameraClear);
    it.function("OnUICameraPostRender", &OnUICameraPostRender);
    it.holds(&DorvoCamera::cam, &DorvoCamera::radBlue_);
}
DORVO_CLASS(DorvoCamera);

}  // namespace dorvo
