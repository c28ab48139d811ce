#include "effects/EffectPlayEditor.h"

#include "engine/drawing/ParticleSystem.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void EffectPlayEditor::onStart() { log::notBuiltYet("EffectPlayEditor's buttons"); }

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
