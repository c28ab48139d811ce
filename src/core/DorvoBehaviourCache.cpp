/*
 * Queues destroyed behaviours and disposes of them from the front, up to a set number in each
 * Update.
 */
#include "core/DorvoBehaviourCache.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "engine/scene/World.h"

namespace dorvo {

constinit std::vector<Ref<DorvoBehaviour>> DorvoBehaviourCache::monos;

void DorvoBehaviourCache::Add(const Ref<DorvoBehaviour>& behaviour) {
    auto isIt = [&](const Ref<DorvoBehaviour>& one) { return one.behind() == behaviour.behind(); };
    // With behCache_flag off, the same behaviour can be queued twice.
    if (DorvoCore::behCache_flag && std::any_of(monos.begin(), monos.end(), isIt)) return;
    monos.push_back(behaviour);
}

void DorvoBehaviourCache::Update() {
    std::size_t done = 0;
    // A clearMemSpeed of 0 or less leaves the whole queue waiting.
    for (; done < monos.size() && static_cast<std::int32_t>(done) < DorvoCore::clearMemSpeed(); ++done) {
        // Holds its own reference: if Dispose led to an Add, monos could reallocate under a plain
        // reference.
        Ref<DorvoBehaviour> oldest = monos[done];
        World::guard("Dispose", oldest.behind(), [&] { oldest->Dispose(); });
    }
    monos.erase(monos.begin(), monos.begin() + done);
}

}  // namespace dorvo
