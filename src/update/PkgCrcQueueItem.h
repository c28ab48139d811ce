#pragma once
#include <string>

#include "core/DorvoDyBehaviour.h"
#include "engine/time/Routine.h"

namespace dorvo {

class Task;

/// The check of one package, 1 MiB a frame. It holds still while the game is paused. It ends with "onCompleteEvent"
/// and the path, or with "onErrorEvent" and a code of `PkgCrcQueue`; a file that can't be read is a mismatch.
class PkgCrcQueueItem : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<PkgCrcQueueItem>& it);

    /// From the beginning, also when it is under way.
    void startCheck();
    void endCheck();

    std::string m_LocalPath;
    std::string crcInXML;    // what it should be
    std::string crcInMease;  // what it is
    bool fromQueue = false;  // `PkgCrcQueue` waits for it

protected:
    void onEnd() override;

private:
    static Routine CheckCrc(Ref<PkgCrcQueueItem> item, std::string patch);
    void judge();
    void fail(const char* step, std::int32_t code);
    void stopTask();

    Ref<Task> task_;
};

}  // namespace dorvo
