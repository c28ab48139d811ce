/*
 * Finds the colour at a time by scanning for the first later key and mixing it with the one
 * before.
 */
#include "engine/animation/Gradient.h"

#include <glm/common.hpp>

namespace dorvo {

Color Gradient::at(float time) const {
    if (colors.empty()) return {};
    // Without times, 3 colours lie at 0, 0.5 and 1.
    auto timeOf = [&](std::size_t key) {
        return key < times.size() ? times[key] : static_cast<float>(key) / (colors.size() - 1);
    };
    // A single colour returns before timeOf could divide by 0. The negated comparison also sends a
    // time that is no number to the first colour.
    if (colors.size() == 1 || !(time > timeOf(0))) return colors.front();
    for (std::size_t key = 1; key < colors.size(); ++key) {
        if (time >= timeOf(key)) continue;
        const Color &a = colors[key - 1], &b = colors[key];
        // Here timeOf(key - 1) <= time < timeOf(key), so the divisor is above 0.
        float part = (time - timeOf(key - 1)) / (timeOf(key) - timeOf(key - 1));
        Vector4 mixed = glm::mix(Vector4(a.r, a.g, a.b, a.a), Vector4(b.r, b.g, b.b, b.a), part);
        return {mixed.x, mixed.y, mixed.z, mixed.w};
    }
    return colors.back();
}

void Gradient::describe(ClassOf<Gradient>& it) {
    it.extends<Object>();
    it.constructor();
    it.field("colors", &Gradient::colors);
    it.field("times", &Gradient::times);
    it.operation("Evaluate", &Gradient::at);
    it.takeAnyNumber({"Evaluate"});
}
DORVO_CLASS(Gradient);

}  // namespace dorvo
