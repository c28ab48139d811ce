/*
 * Hands scroll speeds and the running time to a shader, which does the moving itself. The speeds
 * and the function number are written once, at the start, so later changes to these fields do not
 * reach the material; the time is written on each update.
 */
#include "effects/steps/HEffectUVAnimWithShader.h"

#include "engine/drawing/Material.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

void HEffectUVAnimWithShader::onStart() {
    _material = OwnMaterial(sceneObject());
    if (!_material) return;
    _material->set("_FunctionID", static_cast<float>(FunctionID));
    setScroll("_Scroll_XY", mainTexScroll);
    setScroll("_Scroll_XY_2", mainTex2Scroll);
}

void HEffectUVAnimWithShader::onUpdate() {
    if (_material) _material->set("_Time", Clock::time());
}

void HEffectUVAnimWithShader::setScroll(const std::string& name, Vector2 speed) {
    // Only a speed of zero on both axes is skipped; (0.5, 0) is written whole.
    if (speed == Vector2(0)) return;
    Vector4 before = _material->get(name).vector4();
    // The last two numbers belong to the material and are kept: (1, 2, 3, 4) with speed (0.5, 0)
    // becomes (0.5, 0, 3, 4).
    _material->set(name, Vector4(speed, before.z, before.w));
}

void HEffectUVAnimWithShader::describe(ClassOf<HEffectUVAnimWithShader>& it) {
    it.extends<Component>();
    it.field("FunctionID", &HEffectUVAnimWithShader::FunctionID);
    it.field("mainTexScroll", &HEffectUVAnimWithShader::mainTexScroll);
    it.field("mainTex2Scroll", &HEffectUVAnimWithShader::mainTex2Scroll);
    it.holds(&HEffectUVAnimWithShader::_material);
}
DORVO_CLASS(HEffectUVAnimWithShader);

}  // namespace dorvo
