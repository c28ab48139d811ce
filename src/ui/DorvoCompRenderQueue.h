#pragma once
#include <deque>
#include <unordered_set>

#include "engine/object/Object.h"

namespace dorvo {

class DorvoBehaviour;
class DorvoComponent;
class DorvoText;

/// Spreads costly UI work over frames: showing and hiding, applying texts, hooking up pointer events. Callers only say
/// that an object needs it; what the object wants by then is applied once, in a later frame.
class DorvoCompRenderQueue {
public:
    /// How many visibility changes, texts and hook-ups a frame does; -1: each at once, inside the call that asks for
    /// it.
    static void setUpdateTotal(std::int32_t visibility, std::int32_t texts, std::int32_t mouseEvents);

    static void add(const Ref<DorvoBehaviour>& behaviour);
    static void t_add(const Ref<DorvoText>& text);
    static void c_add(const Ref<DorvoComponent>& component);
    static void Update();

private:
    /// Objects that wait, in the order in which they came; one that is added again keeps its place.
    struct Queue {
        using Step = void (*)(DorvoBehaviour&);
        void push(const Ref<DorvoBehaviour>& behaviour, Step step);
        void apply(Step step);

        std::int32_t total = 0;
        std::deque<Ref<DorvoBehaviour>> waiting;
        std::unordered_set<std::int32_t> ids;  // their cache ids
    };
    static void empty();

    static inline bool isInUse_ = false;  // then they are emptied when the game ends
    static Queue visibility_, texts_, mouseEvents_;
};

}  // namespace dorvo
