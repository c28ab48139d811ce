/*
 * Counts the enabled listeners and tells the mixer whether any is left: when one of two goes, 1
 * remains and sounds stay heard.
 */
#include "engine/sound/SoundListener.h"

#include "engine/object/ClassOf.h"
#include "engine/sound/SoundMixer.h"

namespace dorvo {
namespace {

int running = 0;

}  // namespace

void SoundListener::onEnabled() { SoundMixer::setHeard(++running > 0); }
void SoundListener::onDisabled() { SoundMixer::setHeard(--running > 0); }

void SoundListener::describe(ClassOf<SoundListener>& it) { it.extends<Component>(); }
DORVO_CLASS(SoundListener);

}  // namespace dorvo
