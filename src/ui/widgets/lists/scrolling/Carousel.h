#pragma once
#include "ui/widgets/lists/scrolling/DorvoHBoxScroll.h"

namespace dorvo {

/// A row whose items change their looks with their distance from the container's origin. It needs three columns or
/// more.
class Carousel : public DorvoHBoxScroll {
public:
    static void describe(ClassOf<Carousel>& it);
    void onScroll(bool bNeedSendQueryEvent) override;

    float scaleVuale;

protected:
    explicit Carousel(float scale) : scaleVuale(scale) {}
    void initChildRect() override;
    Vector2 itemPivot() const override { return Vector2(0.5f); }

    /// Called for each item, the nearest first. `cells` is its distance; `share` is 1 at the outermost cell in view.
    virtual void style(DorvoItemRender& item, float cells, float share) = 0;

private:
    std::int32_t cellsToEachSide() const { return (viewportCol() - 1) / 2; }
    void styleItems();
};

}  // namespace dorvo
