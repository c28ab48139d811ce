#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Records the screen, where a device can. No device of ours can: it says no to everything.
class Replay : public Component {
public:
    static void describe(ClassOf<Replay>& it);
    void onStart() override;

    bool getAvailable() const { return false; }
    bool recordingAvailable() const { return false; }
    bool StartRecording(bool userMic) { return false; }
    bool StopRecording() { return false; }
    bool Preview() { return false; }
    bool Discard() { return false; }
    bool isRecording() const { return false; }
    std::string lastError() const { return ""; }
};

}  // namespace dorvo
