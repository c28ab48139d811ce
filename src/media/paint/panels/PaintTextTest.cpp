/*
 * Paints the pattern first and the text over it; as check() merely warns, the text is still tried
 * when the pattern fails, and the labels tell the two apart.
 */
#include "media/paint/panels/PaintTextTest.h"

#include "media/paint/PainterManager.h"

namespace dorvo {

void PaintTextTest::stamp() {
    check(stampPattern(), "PaintLine_MainRecordLayer paintImage");
    check(Tolvane::PainterManager::PaintText_RecordLayer(painterTextHelper, UICamera),
          "PaintLine_MainRecordLayer text");
}

void PaintTextTest::describe(ClassOf<PaintTextTest>& it) {
    it.extends<PaintImageTest>();
    it.field("painterTextHelper", &PaintTextTest::painterTextHelper);
}
DORVO_CLASS(PaintTextTest);

}  // namespace dorvo
