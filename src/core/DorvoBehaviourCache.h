#pragma once
#include <cstdint>
#include <vector>

#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Behaviours that the engine destroyed. They have ended already; their `Dispose` follows within a budget.
class DorvoBehaviourCache {
public:
    static void Add(const Ref<DorvoBehaviour>& behaviour);
    /// Once a frame. One that fails is logged, and gone too.
    static void Update();

    static std::vector<Ref<DorvoBehaviour>> monos;  // waiting, oldest first
};

}  // namespace dorvo
