#pragma once
#include "media/paint/PainterTextHelper.h"
#include "media/paint/panels/PaintImageTest.h"

namespace dorvo {

/// Tries a pattern with a text on it, such as a speech bubble: both are painted as one stroke.
class PaintTextTest : public PaintImageTest {
public:
    static void describe(ClassOf<PaintTextTest>& it);

    Ref<Tolvane::PainterTextHelper> painterTextHelper;

private:
    bool fades() const override { return false; }
    void stamp() override;
};

}  // namespace dorvo
