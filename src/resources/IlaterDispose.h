#pragma once
#include <cstdint>
#include <string>

namespace dorvo {

/// What can wait in the registry's list to be released some frames later.
class IlaterDispose {
public:
    virtual ~IlaterDispose() = default;

    /// The scene lets go of it. True when it was released.
    virtual bool Dispose(const std::string& scene, bool removeFromList) = 0;
    /// The scene lets go of it, and its countdown begins anew.
    virtual bool laterDispose(const std::string& scene) = 0;
    /// Each frame, first for all that wait.
    virtual void checkAdd(std::int32_t frame) = 0;
    /// Each frame, after that. True when it was released.
    virtual bool checkDispose(std::int32_t frame) = 0;
    /// Cuts the countdown short where that is safe. True when it was released.
    virtual bool disposeNow(std::int32_t frame) = 0;
    virtual void clearResRef() = 0;

protected:
    /// The frames of the shortest countdown.
    static std::int32_t shortestCountdown();
    /// Packages draw theirs, so that those which are let go together don't end in one frame.
    static std::int32_t drawCountdown();
};

}  // namespace dorvo
