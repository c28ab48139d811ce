#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

class PkgCrcQueueItem;

/// Checks the packages in a folder against the patch list on the main thread, all at once and a slice of each a frame.
/// Unlike `PkgCrcThread` it takes a package that the list doesn't know for a wrong one.
class PkgCrcQueue : public Object {
public:
    enum Code : std::int32_t { sound = 0, notListed = 1, missing = 2, mismatch = 5 };
    static void describe(ClassOf<PkgCrcQueue>& it);

    /// The launch is told `errorCode` when the last package is through; at once when there is none. A check that still
    /// runs is stopped, and tells nobody.
    static void check(const std::string& path);
    static Ref<PkgCrcQueueItem> Initialize();
    /// One of the running check's packages is through.
    static void removeItem(const Ref<PkgCrcQueueItem>& item);

    static std::vector<Ref<PkgCrcQueueItem>> pkgs;  // empty when no check runs
    static inline std::int32_t errorCode = sound;   // the last fault that was found
    static inline std::int32_t delTotal = 0;        // how many are through
};

}  // namespace dorvo
