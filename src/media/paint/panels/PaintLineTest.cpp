/*
 * Turns each step of a drag into a line drawn with the main brush, while selectMode picks the
 * effect brush that goes with it, or none.
 */
#include "media/paint/panels/PaintLineTest.h"

#include "media/paint/PainterManager.h"

namespace dorvo {

void PaintLineTest::addOwnControls(Panel& panel) {
    modeButton(panel, 0, "绘画");
    for (int effect = 1; effect <= 3; ++effect) modeButton(panel, effect, "绘画Effect" + std::to_string(effect));
    modeButton(panel, erasing, "擦除");
}

void PaintLineTest::paint(Vector2 from, Vector2 to) {
    const Ref<Texture2D> effects[] = {nullptr, brush_effect1, brush_effect2, brush_effect3};
    // The base keeps -1 and erasing, 4, away from paint(), so the buttons above leave 0 to 3 here:
    // mode 0 passes null, mode 2 passes brush_effect2.
    const Ref<Texture2D>& paintEffect = effects[selectMode];
    check(
        Tolvane::PainterManager::PaintLine_MainRecordLayer(brush_main, paintEffect, paintScale, effectAlpha, from, to));
}

void PaintLineTest::describe(ClassOf<PaintLineTest>& it) {
    it.extends<PaintTestPanel>();
    it.field("brush_main", &PaintLineTest::brush_main);
    it.field("brush_effect1", &PaintLineTest::brush_effect1);
    it.field("brush_effect2", &PaintLineTest::brush_effect2);
    it.field("brush_effect3", &PaintLineTest::brush_effect3);
}
DORVO_CLASS(PaintLineTest);

}  // namespace dorvo
