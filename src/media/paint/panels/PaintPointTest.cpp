/*
 * Adds up the distance of a drag and stamps a brush when it is long enough, not at each event; the
 * distance and the brushes' turn carry over from one drag to the next.
 */
#include "media/paint/panels/PaintPointTest.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "media/paint/PainterManager.h"

namespace dorvo {

void PaintPointTest::addOwnControls(Panel& panel) {
    modeButton(panel, 0, "图案1");
    modeButton(panel, 1, "图案2");
    modeButton(panel, erasing, "擦除");
}

void PaintPointTest::paint(Vector2 from, Vector2 to) {
    moveDist += glm::distance(from, to);
    // At most one stamp a step, and the excess is kept: two steps of 50 make 100, which stamps and
    // leaves 20. isComplete() keeps an empty list from reaching the modulo below.
    if (moveDist < paintDist || !isComplete()) return;
    moveDist -= paintDist;
    const std::vector<Ref<Texture2D>>& paintEffect = selectMode == 0 ? brushEffect1 : brushEffect2;
    // Degrees, where the painter counts radians: the stamps lie every which way.
    float angle = glm::degrees(std::abs(std::atan2(to.y - from.y, to.x - from.x)));
    const Ref<Texture2D>& brush = paintEffect[curEffectID++ % paintEffect.size()];
    check(Tolvane::PainterManager::PaintPoint_RecordLayer(brush, to, paintScale, effectAlpha, angle));
}

void PaintPointTest::describe(ClassOf<PaintPointTest>& it) {
    it.extends<PaintTestPanel>();
    it.field("brushEffect1", &PaintPointTest::brushEffect1);
    it.field("brushEffect2", &PaintPointTest::brushEffect2);
}
DORVO_CLASS(PaintPointTest);

}  // namespace dorvo
