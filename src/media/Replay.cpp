/*
 * Gives scripts a recorder that refuses everything, and logs both availability answers once at the
 * start. The operations are registered all the same, so a script that calls them gets false, or an
 * empty text from `lastError`.
 */
#include "media/Replay.h"

#include "core/DorvoDebug.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

void Replay::onStart() { DorvoDebug::Log("Replay", getAvailable(), recordingAvailable()); }

void Replay::describe(ClassOf<Replay>& it) {
    it.extends<Component>();
    it.operation("getAvailable", &Replay::getAvailable);
    it.operation("recordingAvailable", &Replay::recordingAvailable);
    it.operation("StartRecording", &Replay::StartRecording);
    it.operation("StopRecording", &Replay::StopRecording);
    it.operation("Preview", &Replay::Preview);
    it.operation("Discard", &Replay::Discard);
    it.operation("isRecording", &Replay::isRecording);
    it.operation("lastError", &Replay::lastError);
}
DORVO_CLASS(Replay);

}  // namespace dorvo
