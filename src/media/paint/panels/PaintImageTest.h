#pragma once
#include "media/paint/panels/PaintTestPanel.h"

namespace dorvo {

/// Tries a single stamp: a preview of one of two patterns is moved, turned, scaled and faded, and then painted.
class PaintImageTest : public PaintTestPanel {
public:
    static void describe(ClassOf<PaintImageTest>& it);

    Ref<RawImage> opRawImage;  // the preview, anchored at the screen's bottom left
    Ref<Texture2D> image1, image2;

protected:
    bool isComplete() const override { return opRawImage && image1 && image2; }
    virtual bool fades() const { return true; }
    /// Paints what the preview shows.
    virtual void stamp() { check(stampPattern()); }
    Tolvane::ReturnType stampPattern() const;

private:
    static constexpr int moving = 2;

    void addOwnControls(Panel& panel) override;
    void addPreviewControls(Panel& panel);
    void paint(Vector2 from, Vector2 to) override;
    void choose(const Ref<Texture2D>& pattern);
    void resetPreview();

    Ref<Texture2D> paintImage;
    float degrees_ = 0, scale_ = 1, alpha_ = 1;
};

}  // namespace dorvo
