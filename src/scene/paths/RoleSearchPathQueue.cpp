/*
 * Keeps one current role and a first-come line of waiting ones, shared by the whole program. add()
 * fills the free turn or queues, and runEnd() passes the turn on.
 */
#include "scene/paths/RoleSearchPathQueue.h"

#include <algorithm>

namespace dorvo {

constinit Ref<IDorvoRoleBase> RoleSearchPathQueue::currRunRole;
constinit std::vector<Ref<IDorvoRoleBase>> RoleSearchPathQueue::roles;

void RoleSearchPathQueue::add(const Ref<IDorvoRoleBase>& role) {
    // Runs on the first call only and registers clear() for the end, so the static references
    // don't outlive the objects.
    [[maybe_unused]] static bool isEmptied = (Object::atEnd(&clear), true);
    // Drops empty entries, and also the role itself if it is about to get the turn, so that it
    // doesn't wait as well.
    std::erase_if(roles, [&](const Ref<IDorvoRoleBase>& one) { return !one || (!currRunRole && one == role); });
    if (!currRunRole)
        currRunRole = role;
    else if (std::ranges::find(roles, role) == roles.end())
        roles.push_back(role);
}

void RoleSearchPathQueue::runEnd(const Ref<IDorvoRoleBase>& role) {
    if (roles.empty()) return clear();
    if (role != currRunRole) return;
    currRunRole = roles.front();
    roles.erase(roles.begin());
}

void RoleSearchPathQueue::clear() {
    currRunRole = nullptr;
    roles.clear();
}

}  // namespace dorvo
