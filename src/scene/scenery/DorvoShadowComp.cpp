/*
 * Gives a mesh's shared material the light camera's matrix and depth texture, and a shader that
 * fits the render level. Both resetShader and resetShadowParam begin with myAwake, which looks up
 * the material and the light anew, so scripts may call them in any order. The choice of shader
 * rests on the name of the one that the material had when it was first seen.
 */
#include "scene/scenery/DorvoShadowComp.h"

#include "app/GameMain.h"
#include "base/ToolUtils.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/renderers/Renderer.h"
#include "scene/RenderLevel.h"

namespace dorvo {
namespace {

constexpr const char* shadowsOnly = "dorvo/DorvoReceiveShadow";

}  // namespace

void DorvoShadowComp::onStart() {
    resetShader();
    resetShadowParam();
}

void DorvoShadowComp::onUpdate() {
    if (ToolUtils::isPC() && GameMain::Instance() && GameMain::Instance()->stage.bRealTimeShadowCamera)
        resetShadowParam();
}

bool DorvoShadowComp::myAwake() {
    const Renderer* renderer = sceneObject().get<Renderer>();
    material = renderer ? renderer->sharedMaterial() : nullptr;
    if (!lightCamera) lightCamera = SceneObject::find("lightCamera");
    // Noted once, because resetShader replaces the shader: a later look would find the
    // replacement, not what the surface was made with.
    if (material && material->shader() && firstShader_.empty()) firstShader_ = material->shader()->name();
    return static_cast<bool>(material);
}

void DorvoShadowComp::resetShader() {
    if (!myAwake() || !RenderLevel::isChosen()) return;
    if (firstShader_.find(shadowsOnly) == std::string::npos)
        return RenderLevel::setShader(
            *material, isAlphaBlend ? "dorvo/DorvoSceneShadowShaderAlphaBlend" : "dorvo/DorvoSceneShadowShader");
    RenderLevel::setShader(*material, shadowsOnly);
    sceneObject().setActive(!RenderLevel::isLow());
}

void DorvoShadowComp::resetShadowParam() {
    if (!myAwake()) return;
    const Camera* light = lightCamera && lightCamera->isActiveInHierarchy() ? lightCamera->get<Camera>() : nullptr;
    material->set("_ShadowEnable", light ? 1.0f : 0.0f);
    // The matrix and depth texture of the last light stay in the material; just the flag goes to
    // 0.
    if (!light) return;
    material->setMatrix("_MatrixShadow", light->worldToClip());
    material->set("_DepthTex", light->target());
}

void DorvoShadowComp::describe(ClassOf<DorvoShadowComp>& it) {
    it.extends<Component>();
    it.operation("resetShadowParam", &DorvoShadowComp::resetShadowParam);
    it.operation("resetShader", &DorvoShadowComp::resetShader);
    it.field("isAlphaBlend", &DorvoShadowComp::isAlphaBlend);
    it.property("_isAlphaBlend", &DorvoShadowComp::isAlphaBlend);
    it.field("lightCamera", &DorvoShadowComp::lightCamera);
    it.property("material", &DorvoShadowComp::material);
}
DORVO_CLASS(DorvoShadowComp);

}  // namespace dorvo
