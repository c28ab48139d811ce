/*
 * Finds the main scene's shared objects by name, keeps them, and passes changes of detail on to
 * the scenes. `setUp` goes through `setShadow`, which finds the shadow camera and settles
 * `bShadow`; `setRenderLevel` uses the same path before it refreshes the components below a root.
 * An object that isn't found is looked for again at the next request, except the plot camera's
 * target, which only `setUp` seeks.
 */
#include "scene/SceneStage.h"

#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "engine/drawing/Camera.h"
#include "scene/DorvoRoleEffectEnum.h"
#include "scene/roles/DorvoRoleMaterial.h"
#include "scene/roles/DorvoRoleShadow.h"
#include "scene/scenery/DorvoShadowComp.h"
#include "scene/scenery/SceneAssets.h"

namespace dorvo {
namespace {

Ref<Camera> cameraOn(const Ref<SceneObject>& object) { return Ref<Camera>(object ? object->get<Camera>() : nullptr); }

}  // namespace

SceneStage::SceneStage() = default;
SceneStage::~SceneStage() = default;

void SceneStage::setUp() {
    if (Ref<SceneObject> target = SceneObject::find("plotCameraTarget"))
        plotCameraTarget_ = Ref<Transform>(&target->transform());
    // Has to come before the loop, which needs the `lightCamera_` found in here. Passing `bShadow`
    // respects a choice made before the start.
    setShadow(bShadow);
    for (const Ref<Camera>& camera : {cameraOn(lightCamera_), getGameClearColorCamera()})
        if (camera) camera->occlusionCulling = false;
}

void SceneStage::setShadow(bool wanted) {
    if (!lightCamera_) lightCamera_ = SceneObject::find("lightCamera");
    // An object without a Camera on it counts as no shadow camera, so `bShadow` can end up false
    // although shadows were wanted.
    bShadow = wanted && cameraOn(lightCamera_);
    if (lightCamera_) lightCamera_->setActive(bShadow);
}

void SceneStage::setRenderLevel(const Ref<SceneObject>& root, std::int32_t level) {
    DorvoDebug::Log("setRenderLevel", level);
    // Stored before the refresh below, so that whoever reads it then sees the new level.
    DorvoCore::renderLevel = level;
    // Every level but low asks for shadows, even when an earlier `setShadow(false)` had turned
    // them off.
    setShadow(level != DorvoRoleEffectEnum::RenderLevel_L);
    // Without a root the level and the shadows have still changed; only the refresh is left out.
    if (!root) return;
    for (auto& one : root->getBelow<DorvoShadowComp>(true)) one->resetShader(), one->resetShadowParam();
    for (auto& one : root->getBelow<DorvoRoleMaterial>(true)) one->resetEffect(true);
    for (auto& one : root->getBelow<DorvoRoleShadow>(true)) one->resetShader();
    for (auto& one : root->getBelow<SceneAssets>(true)) one->reflashRender();
}

void SceneStage::refreshShadowComp(const Ref<Transform>& below) {
    if (!below) return;
    for (auto& one : below->sceneObject().getBelow<DorvoShadowComp>()) one->resetShadowParam();
}

Ref<SceneObject> SceneStage::getGameClearColorCameraGO() {
    if (!clearColorCamera_) clearColorCamera_ = SceneObject::find("GameClearColorCamera");
    return clearColorCamera_;
}

Ref<Camera> SceneStage::getGameClearColorCamera() { return cameraOn(getGameClearColorCameraGO()); }

}  // namespace dorvo
