#pragma once
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// A number that changes with time, drawn smoothly through keys.
class Curve : public Object {
public:
    static void describe(ClassOf<Curve>& it);

    /// The steepness before and behind it counts towards its neighbours; infinite makes a step.
    struct Key {
        float time = 0, value = 0, in = 0, out = 0;
    };
    /// Rises evenly from (0, 0) to (1, 1).
    Curve();
    explicit Curve(std::vector<Key> keys);

    const std::vector<Key>& keys() const { return keys_; }
    /// Where it stands among the others.
    std::int32_t add(Key key);
    void remove(std::int32_t index);
    /// 0 without keys. Beyond the ends the value of the end holds; for 0/0 that of the first key.
    float at(float time) const;
    float length() const { return keys_.empty() ? 0 : keys_.back().time; }

private:
    std::vector<Key> keys_;  // by time
};

}  // namespace dorvo
