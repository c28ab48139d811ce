#pragma once
#include <vector>

#include "engine/object/Object.h"

namespace dorvo {

/// What can wait for its turn to search a path.
class IDorvoRoleBase {
public:
    virtual ~IDorvoRoleBase() = default;
};

/// Lets one role search at a time.
class RoleSearchPathQueue {
public:
    RoleSearchPathQueue() = delete;

    static void add(const Ref<IDorvoRoleBase>& role);
    /// The next one's turn, when it is the one that searches. Any other ends the search only while nobody waits.
    static void runEnd(const Ref<IDorvoRoleBase>& role);
    static void clear();

    static Ref<IDorvoRoleBase> currRunRole;
    static std::vector<Ref<IDorvoRoleBase>> roles;  // those that wait
};

}  // namespace dorvo
