#pragma once
#include "media/paint/panels/PaintTestPanel.h"

namespace dorvo {

/// Tries lines, without an effect brush and with each of three.
class PaintLineTest : public PaintTestPanel {
public:
    static void describe(ClassOf<PaintLineTest>& it);

    Ref<Texture2D> brush_main, brush_effect1, brush_effect2, brush_effect3;

private:
    static constexpr float effectAlpha = 0.03f;

    bool isComplete() const override { return brush_main && brush_effect1 && brush_effect2 && brush_effect3; }
    void addOwnControls(Panel& panel) override;
    void paint(Vector2 from, Vector2 to) override;
};

}  // namespace dorvo
