#pragma once
#include "engine/object/Callback.h"
#include "engine/scene/Component.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

class ScrollRect;

/// Makes a pager of the sideways scroll view on its object. Each child that the content has when this is created is a
/// page, as wide as the view. The smallest drag turns one page.
class PageView : public Component, public EventHandler {
public:
    static void describe(ClassOf<PageView>& it);

    /// Glides there.
    void pageTo(std::int32_t index);
    /// From the last page to the first.
    void autoScrollToNextPage();
    /// Shows it at once; the index stays.
    void goToFirstPage();
    /// Only the index: nothing moves.
    void SetPageIndex(std::int32_t index);
    std::int32_t getTotalPageNum() const { return static_cast<std::int32_t>(posList.size()); }
    /// -1 until a page has been chosen.
    std::int32_t getCurrentPageIndex() const { return currentPageIndex; }

    void onCreated() override;
    void onUpdate() override;
    void dropListeners() override;
    bool handles(EventKind kind) const override { return kind == EventKind::beginDrag || kind == EventKind::endDrag; }
    void onBeginDrag(PointerEventData&) override;
    void onEndDrag(PointerEventData&) override;

    Callback<void(std::int32_t)> OnPageChanged;
    Callback<void()> OnBeginDragHandler;
    Callback<void()> OnEndDragHandler;  // not for a release beyond an end
    float smooting = 4;                 // a glide lasts a second divided by this
    float sensitivity = 2.5f;           // for the scripts

private:
    bool hasPages() const;
    void glideTo(std::int32_t index);

    Ref<ScrollRect> rect;
    std::vector<float> posList;  // the normalized position of each page
    std::int32_t currentPageIndex = -1;
    float targethorizontal = 0, startDragHorizontal = 0;
    float startTime = 0;  // since the glide began
    bool isDrag = false, stopMove = true;
};

}  // namespace dorvo
