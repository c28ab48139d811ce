#pragma once
#include <optional>

#include "core/threads/ThreadBase.h"

namespace dorvo {

class ScriptLoan;
class UpdateVerFile;

/// Moves the scripts of all packages in the store into the script cache, in the background. They replace those of the
/// same name; where one can't be read or compiled, that name has no script afterwards. It runs once, and until it has
/// answered the main thread leaves the script cache alone.
class UnBytesThread : public ThreadBase {
public:
    static void describe(ClassOf<UnBytesThread>& it);

    /// As source, for the old script loader.
    void run1() { run(false); }
    /// As functions, for the new one. The script state is lent meanwhile.
    void run2() { run(true); }

    /// Gets one message unless it is killed, also when there was nothing to do: a `List` with the path of the package
    /// for each script that can't be read or unpacked.
    Ref<RequestMessageQueue> completeCall;

private:
    void run(bool compiles);
    std::optional<Bytes> sourceOf(const UpdateVerFile& script);
    static void addLuaCache(const UpdateVerFile& script, const std::optional<Bytes>& source);
    void addLuaCacheNew(const UpdateVerFile& script, const std::optional<Bytes>& source, const ScriptLoan& loan);
    void traceFault(const UpdateVerFile& script, const std::exception& error);

    bool started_ = false;
};

}  // namespace dorvo
