/*
 * Draws two buttons on each update and passes a press on to the particle systems below `effect`.
 * `pause` and `play` use `effect` without a test, so other callers must have set it.
 */
#include "effects/EffectPlayEditor.h"

#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/panels/Panel.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void EffectPlayEditor::onUpdate() {
    Panel panel({0, 0, 200, 0});
    panel.beginRow();
    // The button comes before the test, so it is drawn even without an effect.
    if (panel.button("pause", 60) && effect) pause();
    if (panel.button("play", 60) && effect) play();
}

void EffectPlayEditor::pause() {
    for (const Ref<ParticleSystem>& system : effect->getBelow<ParticleSystem>(true)) system->pause();
}

void EffectPlayEditor::play() {
    for (const Ref<ParticleSystem>& system : effect->getBelow<ParticleSystem>(true)) system->play();
}

void EffectPlayEditor::describe(ClassOf<EffectPlayEditor>& it) {
    it.extends<Component>();
    it.field("effect", &EffectPlayEditor::effect);
    it.operation("pause", &EffectPlayEditor::pause);
    it.operation("play", &EffectPlayEditor::play);
}
DORVO_CLASS(EffectPlayEditor);

}  // namespace dorvo
