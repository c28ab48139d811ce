/*
 * Evaluates a smooth curve through keys and registers it under the name AnimationCurve. Apart from
 * the two default keys, whatever enters a curve passes through add(), which rejects bad numbers
 * and keeps the keys sorted by time. at() relies on that order for its binary search.
 */
#include "engine/animation/Curve.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Finite.h"

namespace dorvo {

// at() doesn't read the slope before the first key or behind the last, so these are 0; the inner
// slopes of 1 make the cubic a straight line.
Curve::Curve() : keys_{{0, 0, 0, 1}, {1, 1, 1, 0}} {}
Curve::Curve(std::vector<Key> keys) {
    for (const Key& key : keys) add(key);
}

std::int32_t Curve::add(Key key) {
    // Infinite slopes pass, since at() reads them as steps. A time that is no number would break
    // the sorting.
    if (!isFinite(key.time) || !isFinite(key.value) || std::isnan(key.in) || std::isnan(key.out))
        throw ArgumentError("a curve's key must be made of numbers");
    // A key with the time of an existing one goes behind it, which makes the value jump there.
    auto place =
        std::upper_bound(keys_.begin(), keys_.end(), key, [](const Key& a, const Key& b) { return a.time < b.time; });
    place = keys_.insert(place, key);
    return static_cast<std::int32_t>(place - keys_.begin());
}

void Curve::remove(std::int32_t index) {
    if (index < 0 || index >= static_cast<std::int32_t>(keys_.size()))
        throw ArgumentError("the curve has no key " + std::to_string(index));
    keys_.erase(keys_.begin() + index);
}

float Curve::at(float time) const {
    if (keys_.empty()) return 0;
    if (std::isnan(time) || time <= keys_.front().time) return keys_.front().value;
    if (time >= keys_.back().time) return keys_.back().value;
    auto next =
        std::upper_bound(keys_.begin(), keys_.end(), time, [](float t, const Key& key) { return t < key.time; });
    // The two returns above leave a key on either side, with a.time <= time < b.time. So the span
    // is above 0 even where keys share a time.
    const Key &a = next[-1], &b = *next;
    // Must come before the cubic: at t = 0 an infinite slope times 0 would give no number.
    if (std::isinf(a.out) || std::isinf(b.in)) return a.value;
    // Slopes are per unit of time, hence the factor span. Between flat keys (0, 0) and (2, 4),
    // time 1 gives t = 0.5, weights of 0.5 each, and the value 2.
    float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.in;
}

void Curve::describe(ClassOf<Curve>& it) {
    it.extends<Object>();
    it.name("AnimationCurve");
    it.constructor();
    // Each key as time, value, and the steepness before and behind it.
    it.field(
        "keys",
        +[](Curve& self) {
            std::vector<Vector4> keys;
            for (const Key& key : self.keys_) keys.emplace_back(key.time, key.value, key.in, key.out);
            return keys;
        },
        +[](Curve& self, std::vector<Vector4> keys) {
            self.keys_.clear();
            for (Vector4 key : keys) self.add({key.x, key.y, key.z, key.w});
        });
    it.property("length", +[](Curve& self) { return static_cast<std::int32_t>(self.keys_.size()); });
    it.operation("AddKey", +[](Curve& self, float time, float value) { return self.add({time, value, 0, 0}); });
    it.operation("RemoveKey", &Curve::remove);
    it.operation("Evaluate", &Curve::at);
    it.takeAnyNumber({"keys", "Evaluate"});  // a step has endless slopes
}
DORVO_CLASS(Curve);

}  // namespace dorvo
