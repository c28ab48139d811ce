#pragma once
#include <vector>

#include "media/paint/panels/PaintTestPanel.h"

namespace dorvo {

/// Tries stamps: along a drag, the brushes of one of two patterns take turns.
class PaintPointTest : public PaintTestPanel {
public:
    static void describe(ClassOf<PaintPointTest>& it);

    std::vector<Ref<Texture2D>> brushEffect1, brushEffect2;

private:
    static constexpr float paintDist = 80, effectAlpha = 1;

    bool isComplete() const override { return !brushEffect1.empty() && !brushEffect2.empty(); }
    void addOwnControls(Panel& panel) override;
    void paint(Vector2 from, Vector2 to) override;

    float moveDist = 0;  // since the last stamp
    std::size_t curEffectID = 0;
};

}  // namespace dorvo
