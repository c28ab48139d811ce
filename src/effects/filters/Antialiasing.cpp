/*
 * Runs the camera's image once through an antialiasing shader. The material is also the switch:
 * `draw()` uses it without a check, so it may be called only while the effect is on.
 */
#include "effects/filters/Antialiasing.h"

#include "effects/filters/FilterTools.h"
#include "engine/drawing/Drawing.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

void Antialiasing::switchTo(bool on) { material_ = switchedMaterial(on, material_, "PostEffects/Antialiasing"); }

void Antialiasing::draw(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    // Set at each draw, so a changed threshold shows in the next frame.
    material_->set("_Threshold", edgeThreshold);
    Drawing::pass(source, destination, *material_, 0);
}

void Antialiasing::describe(ClassOf<Antialiasing>& it) {
    it.extends<ImageEffectBase>();
    it.field("edgeThreshold", &Antialiasing::edgeThreshold);
    it.holds(&Antialiasing::material_);
}
DORVO_CLASS(Antialiasing);

}  // namespace dorvo
