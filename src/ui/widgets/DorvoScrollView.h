#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoScrollRect;
class Text;

/// The widget over the scroll view on its object, which it can't do without. It sends "onChangeEvent" when the content
/// has moved. Over a `DorvoScrollRect`, a pinch becomes the app event "zoomBigEvent" or "zoomSmallEvent".
class DorvoScrollView : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoScrollView>& it);

    float getContentWidth() const;
    float getContentHeight() const;
    // From 0, the left or lower end, to 1.
    float getScrollPosX() const;
    float getScrollPosY() const;
    void setScrollPosX(float x);
    void setScrollPosY(float y);
    void onValueChange();

    /// 0 without a `DorvoScrollRect`.
    float zoomDeg() const;
    void setZoomDeg(float step);
    // With the pixels by which the fingers have parted.
    void zoomAdd(float z);
    void zoomDel(float z);

protected:
    void myAwake() override;
    void onEnd() override;
    /// The text that is its content; none when that is something else.
    Ref<Text> contentText();

private:
    ScrollRect& view() const;
    void onMoved(const Value&) { onValueChange(); }

    WidgetPart<ScrollRect> m_ScrollRect{this};
    WidgetPart<DorvoScrollRect> m_DorvoScrollRect{this};
};

}  // namespace dorvo
