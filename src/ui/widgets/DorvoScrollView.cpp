/*
 * Gives scripts and other widgets one interface over the scroll view on the same object, whichever
 * of two kinds it is. Positions, sizes and the change listener go through view(), which picks the
 * kind on each call. Movement comes in through the listener added in myAwake and leaves as an
 * event of this widget. The pinch methods send app events instead, and the DorvoScrollRect holds a
 * reference back to this widget from myAwake until onEnd.
 */
#include "ui/widgets/DorvoScrollView.h"

#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "engine/ui/Text.h"
#include "ui/widgets/DorvoScrollRect.h"

namespace dorvo {

void DorvoScrollView::myAwake() {
    DorvoComponent::myAwake();
    // A plain ScrollRect has no target, so this step is skipped for one.
    if (m_DorvoScrollRect()) m_DorvoScrollRect()->target = Ref<DorvoScrollView>(this);
    view().onValueChanged().add({this, &DorvoScrollView::onMoved});
}

void DorvoScrollView::onEnd() {
    // Undoes the link from myAwake, so that the scroll rect doesn't keep pointing at a widget that
    // has ended.
    if (m_DorvoScrollRect.known()) m_DorvoScrollRect.known()->target = nullptr;
    DorvoComponent::onEnd();
}

// A DorvoScrollRect wins over a plain ScrollRect. With neither it throws, and so do myAwake and
// the size and position methods that call it.
ScrollRect& DorvoScrollView::view() const {
    if (m_DorvoScrollRect()) return *m_DorvoScrollRect();
    if (!m_ScrollRect()) throw NullReference("a DorvoScrollView needs a scroll view on its object");
    return *m_ScrollRect();
}

Ref<Text> DorvoScrollView::contentText() {
    // Initialises first, since this may be called before the widget has awoken.
    forceInit();
    const Ref<RectTransform>& content = getGridContent();
    return content ? Ref<Text>(content->sceneObject().get<Text>()) : nullptr;
}

float DorvoScrollView::getContentWidth() const { return view().content()->rect().width; }
float DorvoScrollView::getContentHeight() const { return view().content()->rect().height; }
float DorvoScrollView::getScrollPosX() const { return view().normalizedPosition(0); }
float DorvoScrollView::getScrollPosY() const { return view().normalizedPosition(1); }
// Values outside the range land on the nearer end: 1.3 becomes 1 and -0.2 becomes 0.
void DorvoScrollView::setScrollPosX(float x) { view().setNormalizedPosition(0, std::clamp(x, 0.0f, 1.0f)); }
void DorvoScrollView::setScrollPosY(float y) { view().setNormalizedPosition(1, std::clamp(y, 0.0f, 1.0f)); }

void DorvoScrollView::onValueChange() { dispatchEvent(DorvoEventEnum::onChangeEvent); }

float DorvoScrollView::zoomDeg() const { return m_DorvoScrollRect() ? m_DorvoScrollRect()->zoomDeg : 0; }

void DorvoScrollView::setZoomDeg(float step) {
    if (m_DorvoScrollRect()) m_DorvoScrollRect()->zoomDeg = step;
}

void DorvoScrollView::zoomAdd(float z) { sendAppEvent(create<DorvoEvent>(DorvoEventEnum::zoomBigEvent, z)); }
void DorvoScrollView::zoomDel(float z) { sendAppEvent(create<DorvoEvent>(DorvoEventEnum::zoomSmallEvent, z)); }

void DorvoScrollView::describe(ClassOf<DorvoScrollView>& it) {
    it.extends<DorvoComponent>();
    it.property(
        "m_ScrollRect", +[](DorvoScrollView& self) { return self.m_ScrollRect(); },
        +[](DorvoScrollView& self, Ref<ScrollRect> view) { self.m_ScrollRect = view; });
    it.property(
        "m_DorvoScrollRect", +[](DorvoScrollView& self) { return self.m_DorvoScrollRect(); },
        +[](DorvoScrollView& self, Ref<DorvoScrollRect> view) { self.m_DorvoScrollRect = view; });
    it.property("zoomDeg", &DorvoScrollView::zoomDeg, &DorvoScrollView::setZoomDeg);
    it.operation("getContentWidth", &DorvoScrollView::getContentWidth);
    it.operation("getContentHeight", &DorvoScrollView::getContentHeight);
    it.operation("getScrollPosX", &DorvoScrollView::getScrollPosX);
    it.operation("getScrollPosY", &DorvoScrollView::getScrollPosY);
    it.operation("setScrollPosX", &DorvoScrollView::setScrollPosX);
    it.operation("setScrollPosY", &DorvoScrollView::setScrollPosY);
    it.operation("onValueChange", &DorvoScrollView::onValueChange);
    it.operation("zoomAdd", &DorvoScrollView::zoomAdd);
    it.operation("zoomDel", &DorvoScrollView::zoomDel);
    it.takeAnyNumber({"setScrollPosX", "setScrollPosY"});
}
DORVO_CLASS(DorvoScrollView);

}  // namespace dorvo
