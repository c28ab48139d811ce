/*
 * Shows a window of few lines on a long history, for which it keeps just one height per message.
 * initDataList sets up the heights and starts the load; when the template is there the scripts add
 * lines, and resetContent measures and places them. After that a move of the view goes from
 * onScroll to scrolled, which tells the scripts where lines are wanted. From addMsg until the next
 * resetContent, `m_bCanCallLuaOnScroll` keeps moves from the scripts. Data ids begin at 1 but the
 * heights at index 0, and a height of 0 means not measured.
 */
#include "ui/widgets/chat/DorvoChatTextAreaScroll.h"

#include <algorithm>
#include <numeric>

#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "engine/ui/controls/ScrollRect.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

constexpr float queryInterval = 2;  // seconds
constexpr float nearBottom = 0.2f, nearTop = 0.8f;

/// How far below the top of the content it begins.
std::int32_t topOf(DorvoItemRender& renderer) { return -static_cast<std::int32_t>(renderer.getAnchoredPosition().y); }

/// Notes the time when it answers true.
bool isDue(std::optional<float>& last, float interval) {
    const float now = DorvoTimeUtils::getRealTime();
    // The first call is due at once; after one at 10 with an interval of 2, 12 is too early and
    // 12.1 is due.
    if (last && now - *last <= interval) return false;
    last = now;
    return true;
}

}  // namespace

void DorvoChatTextAreaScroll::myAwake() {
    DorvoChatTextAreaBase::myAwake();
    defaultVOHeight = 2 * cellHeight;
}

void DorvoChatTextAreaScroll::_onABItemLoadOK() {
    // The scripts get -1 if `voTableID` isn't set by the time the load ends.
    DorvoCallLuaTool::callLua("chatScrollManager.itemLoadOK", voTableID);
}

// The history ---------------------------------------------------------------------------------------------------------

void DorvoChatTextAreaScroll::initDataList(std::int32_t count) {
    if (!checkCount(count)) return;
    dataVOHeight.assign(count, 0);
    // clear goes through forceInit, so it comes before `defaultVOHeight` is read, and it sets the
    // content height that the estimate below replaces.
    clear();
    if (bBaseBottom && hasView()) {
        // No message is measured yet: 50 of them at 160 each give 8000. The product is 64 bits
        // wide, so a long history doesn't overflow it.
        setContentHeight(std::int64_t{count} * defaultVOHeight);
        scrollToBottom();
        m_lastScrollPosY = offset();
    }
    startLoadItemAB();
}

void DorvoChatTextAreaScroll::addDataList(std::int32_t count) {
    forceInit();
    if (checkCount(count)) dataVOHeight.resize(dataVOHeight.size() + count);
}

std::int32_t DorvoChatTextAreaScroll::getDataVOHeight(std::int32_t dataId) const {
    return checkMessage(dataId) ? dataVOHeight[dataId - 1] : 0;
}

// Lines move only with the next layout. Any height but 0 also keeps settledHeight from measuring
// the message; 0 lets it be measured again.
void DorvoChatTextAreaScroll::setDataVOHeight(std::int32_t dataId, std::int32_t height) {
    forceInit();
    if (checkMessage(dataId)) dataVOHeight[dataId - 1] = height;
}

bool DorvoChatTextAreaScroll::checkMessage(std::int32_t dataId) const {
    if (!hasMessage(dataId)) LogWarning("a chat has no message of this data id", dataId, messageCount());
    return hasMessage(dataId);
}

bool DorvoChatTextAreaScroll::checkCount(std::int32_t count) const {
    if (count < 0) LogWarning("a chat can't have so many messages", count);
    return count >= 0;
}

void DorvoChatTextAreaScroll::clear() {
    DorvoChatTextAreaBase::clear();
    std::ranges::fill(dataVOHeight, 0);
    placed_.clear();
    setContentHeight(1);
}

void DorvoChatTextAreaScroll::addMsg(End end, std::int32_t d, std::int32_t dataId) {
    // The id is checked first, since addRenderer may already take a line away from the other end.
    Ref<DorvoItemRender> renderer = checkMessage(dataId) ? addRenderer(end) : nullptr;
    if (!renderer) return;
    renderer->dataID = dataId;
    // Until a layout places it, the renderer stands where its last message was, so it mustn't
    // serve as a bookmark.
    placed_.erase(dataId);
    m_bCanCallLuaOnScroll = false;
    if (initItemRender(renderer, d)) return;
    // Its line won't ask for the layout, and until that has run the chat doesn't hear that it is scrolled.
    renderer->alreadyRefreshHeight = true;
    resetContent();
}

void DorvoChatTextAreaScroll::refreshMsg(std::int32_t d, std::int32_t dataId) {
    if (!hasView() || !checkMessage(dataId)) return;
    auto found = std::ranges::find_if(items, [&](const Ref<DorvoItemRender>& one) { return one->dataID == dataId; });
    if (found == items.end()) return;
    Ref<DorvoItemRender> renderer = *found;
    // With height 0 and the mark set, the next layout measures the line; both come before the
    // fill, so a layout during it already finds them.
    dataVOHeight[dataId - 1] = 0;
    renderer->alreadyRefreshHeight = true;
    initItemRender(renderer, d);
}

// The layout ----------------------------------------------------------------------------------------------------------

/// The first step of all that looks at the lines: after it each of `items` is alive.
bool DorvoChatTextAreaScroll::hasView() {
    forgetEnded(items);
    return getScrollRectTran() != nullptr;
}

std::int32_t DorvoChatTextAreaScroll::storedHeight(const DorvoItemRender& renderer) const {
    return hasMessage(renderer.dataID) ? dataVOHeight[renderer.dataID - 1] : 0;
}

// Measures a message once, when its line is marked as ready, and stores the result for later
// layouts. A line that isn't ready has height 0 and takes no room yet.
std::int32_t DorvoChatTextAreaScroll::settledHeight(const Ref<DorvoItemRender>& renderer) {
    if (hasMessage(renderer->dataID) && storedHeight(*renderer) == 0 && renderer->alreadyRefreshHeight)
        dataVOHeight[renderer->dataID - 1] = measure(renderer);
    return storedHeight(*renderer);
}

/// Of the messages before the first line; of all without lines.
std::int64_t DorvoChatTextAreaScroll::heightBefore() const {
    // Without lines the limit becomes the whole count, and the floor of 1 keeps it from going
    // below 0. With a first line of id 4, heights 100, 0 and 90 and a default of 160, the sum is
    // 350.
    const std::int32_t first = items.empty() ? INT32_MAX : std::max(items.front()->dataID, 1);
    return std::accumulate(dataVOHeight.begin(), dataVOHeight.begin() + std::min(first - 1, messageCount()),
                           std::int64_t{0},
                           [&](std::int64_t sum, std::int32_t one) { return sum + (one ? one : defaultVOHeight); });
}

// A message that isn't measured counts 0 here, not `defaultVOHeight`. Without lines heightBefore
// has counted all of them, so this must add nothing.
std::int64_t DorvoChatTextAreaScroll::heightAfter() const {
    if (items.empty()) return 0;
    const std::int32_t last = std::clamp(items.back()->dataID, 0, messageCount());
    return std::accumulate(dataVOHeight.begin() + last, dataVOHeight.end(), std::int64_t{0});
}

void DorvoChatTextAreaScroll::place(DorvoItemRender& renderer, std::int64_t top) {
    renderer.setAnchoredPosition(Vector2(0, -top));
    placed_.insert(renderer.dataID);
}

/// The line in the view that is nearest to one end; none when no line that has its place is in it.
DorvoChatTextAreaScroll::Bookmark DorvoChatTextAreaScroll::bookmark(End end) const {
    Bookmark found;
    for (const Ref<DorvoItemRender>& renderer : items) {
        if (!placed_.contains(renderer->dataID) || isOutside(*renderer, true) || isOutside(*renderer, false)) continue;
        found = {renderer, renderer->getAnchoredPosition().y};
        if (end == End::front) break;
    }
    return found;
}

/// It is no move of the player's, so the scripts don't hear of it.
void DorvoChatTextAreaScroll::shiftView(float by) {
    const std::int32_t before = offset();
    scrollRect()->shiftContent({0, by});
    // offset() drops fractions, so the real change is added instead of `by`: from 10.7 to 11.2 it
    // is 1.
    m_lastScrollPosY += offset() - before;
}

void DorvoChatTextAreaScroll::resetContent() {
    if (!hasView()) return;
    if (bBaseBottom)
        resetContentByBottom();
    else
        resetContentByTop();
    m_bCanCallLuaOnScroll = true;
}

void DorvoChatTextAreaScroll::resetContentByTop() {
    if (!hasView()) return;
    const Bookmark read = bookmark(End::front);
    std::int64_t top = heightBefore();
    for (const Ref<DorvoItemRender>& renderer : items) {
        place(*renderer, top);
        top += settledHeight(renderer);
    }
    setContentHeight(top + heightAfter());
    // If the read line went from y -300 to -380, the content moves up by 80 and the line stays
    // where it was on the screen.
    if (read.renderer) shiftView(read.y - read.renderer->getAnchoredPosition().y);
}

std::int32_t DorvoChatTextAreaScroll::getCurContentByBottomNeedHeight() {
    forgetEnded(items);
    std::int64_t height = heightBefore() + heightAfter();
    // settledHeight also stores what it measures; resetContentByBottom relies on this, as it
    // places lines by storedHeight.
    for (const Ref<DorvoItemRender>& renderer : items) height += settledHeight(renderer);
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(height, 1, INT32_MAX));
}

void DorvoChatTextAreaScroll::resetContentByBottom() {
    if (!hasView()) return;
    const std::int32_t before = contentHeight();
    // A view at the very bottom stays there, so that it shows what comes.
    const Bookmark read = offset() + viewHeight() >= before - 1 ? Bookmark() : bookmark(End::back);
    const std::int32_t needed = getCurContentByBottomNeedHeight();
    // Tested before the lines move, since showsOldest compares their present places with the view.
    const bool isCut = before > needed && showsOldest();
    if (before < needed || isCut) setContentHeight(needed);

    // Goes from the lower end upwards: content 1000 with nothing after the last line and heights
    // 120 and 80 gives tops 880 and 800.
    std::int64_t top = contentHeight() - heightAfter();
    for (auto renderer = items.rbegin(); renderer != items.rend(); ++renderer)
        place(**renderer, top -= storedHeight(**renderer));

    // The part that doesn't fit the view. If the content grows from 1000 to 1100 under a view of
    // 400, this goes from 600 to 700, and a view at the bottom moves 100 along.
    auto hidden = [&](std::int32_t height) { return static_cast<float>(std::max(height - viewHeight(), 0)); };
    if (isCut)
        shiftView(-getScrollRectTran()->anchoredPosition().y);
    else if (read.renderer)
        shiftView(read.y - read.renderer->getAnchoredPosition().y);
    else
        shiftView(hidden(contentHeight()) - hidden(before));
    bNeedEndDrag |= isCut;
}

void DorvoChatTextAreaScroll::checkResetContentHeightByBottom() {
    if (hasView() && showsOldest() && contentHeight() != getCurContentByBottomNeedHeight()) resetContentByBottom();
}

// The view ------------------------------------------------------------------------------------------------------------

/// How much of the content is above the view.
std::int32_t DorvoChatTextAreaScroll::offset() const {
    return static_cast<std::int32_t>(getScrollRectTran()->anchoredPosition().y);
}

std::int32_t DorvoChatTextAreaScroll::contentHeight() const {
    // The cap is below INT32_MAX, so the cast stays in range.
    return static_cast<std::int32_t>(std::min(getScrollRectTran()->rect().height, 2e9f));
}

std::int32_t DorvoChatTextAreaScroll::viewHeight() const {
    return static_cast<std::int32_t>(scrollRect()->viewport()->rect().height);
}

bool DorvoChatTextAreaScroll::isOutside(DorvoItemRender& renderer, bool up) const {
    // A line at 100 with height 80 still touches the view at offset 180 and is above it from 181.
    return up ? topOf(renderer) + storedHeight(renderer) < offset() : topOf(renderer) > offset() + viewHeight();
}

/// With its top edge.
bool DorvoChatTextAreaScroll::showsOldest() const {
    return !items.empty() && items.front()->dataID == 1 && placed_.contains(1) && topOf(*items.front()) >= offset();
}

bool DorvoChatTextAreaScroll::needAddRenderItem(bool up) {
    return hasView() && (items.empty() || isOutside(*(up ? items.front() : items.back()), up));
}

std::int32_t DorvoChatTextAreaScroll::outViewportNum(bool up) {
    if (!hasView()) return 0;
    return static_cast<std::int32_t>(std::ranges::count_if(items, [&](auto& one) { return isOutside(*one, up); }));
}

std::int32_t DorvoChatTextAreaScroll::findViewBottomDataID() {
    if (!hasView()) return -1;
    for (auto renderer = items.rbegin(); renderer != items.rend(); ++renderer)
        if (topOf(**renderer) < offset() + viewHeight()) return (*renderer)->dataID;
    return -1;
}

bool DorvoChatTextAreaScroll::bAtDataBottom() {
    const std::int32_t lowest = findViewBottomDataID();
    // Without a line the answer is true, and the 64-bit sum can't overflow.
    return lowest == -1 || std::int64_t{lowest} + bottomDataNum >= messageCount();
}

void DorvoChatTextAreaScroll::onScroll() {
    // While a layout is awaited, `notSendOnScrollEvt` isn't used up, as the first test ends the
    // condition. An unheard move leaves `m_lastScrollPosY` as it was, so the next heard one is
    // compared with an older offset.
    if (!m_bCanCallLuaOnScroll || std::exchange(notSendOnScrollEvt, false)) return;
    if (!hasView() || !scrollRect()->vertical) return;
    const std::int32_t now = offset(), before = std::exchange(m_lastScrollPosY, now);
    if (now != before) scrolled(now > before);
    checkResetContentHeightByBottom();
}

void DorvoChatTextAreaScroll::scrolled(bool down) {
    const float position = scrollRect()->normalizedPosition(1);
    if (down ? position <= nearBottom : position >= nearTop) sendQueryDataEvent(down);
    sendOnScrollEvent(down);

    // Scrolled down, the lines that have left above are the ones to reuse below, so `down` is
    // passed as `up`. With 2 idle renderers and 3 lines above the view the scripts hear of 5 free
    // ones.
    if (!needAddRenderItem(down)) return;
    forgetEnded(cache_items);
    const std::int32_t outermost = items.empty() ? -1 : (down ? items.back() : items.front())->dataID;
    const std::int32_t free = static_cast<std::int32_t>(cache_items.size()) + outViewportNum(down);
    DorvoCallLuaTool::callLua(down ? "chatScrollManager.scrollDown" : "chatScrollManager.scrollUp", voTableID,
                              outermost, free, 1);
}

void DorvoChatTextAreaScroll::sendQueryDataEvent(bool bottom) {
    // Both directions share `queryTime`, so a query at the top within 2 seconds of one at the
    // bottom isn't sent.
    if (isDue(queryTime, queryInterval)) sendEvent(DorvoEventEnum::boxQueryNewDataEvent, bottom ? 0 : 1);
}

void DorvoChatTextAreaScroll::sendOnScrollEvent(bool bottom) {
    if (scrollEvtTime > 0 && isDue(scrollTime, scrollEvtTime)) sendEvent(DorvoEventEnum::onScrollEvent, bottom ? 0 : 1);
}

void DorvoChatTextAreaScroll::describe(ClassOf<DorvoChatTextAreaScroll>& it) {
    using Self = DorvoChatTextAreaScroll;
    it.extends<DorvoChatTextAreaBase>();
    it.operation("initDataList", &Self::initDataList);
    it.operation("addDataList", &Self::addDataList);
    it.operation("getDataVOHeight", &Self::getDataVOHeight);
    it.operation("setDataVOHeight", &Self::setDataVOHeight);
    it.operation("addMsgFront", &Self::addMsgFront);
    it.operation("addMsgBack", &Self::addMsgBack);
    it.operation("refreshMsg", &Self::refreshMsg);
    it.operation("resetContent", &Self::resetContent);
    it.operation("resetContentByTop", &Self::resetContentByTop);
    it.operation("resetContentByBottom", &Self::resetContentByBottom);
    it.operation("getCurContentByBottomNeedHeight", &Self::getCurContentByBottomNeedHeight);
    it.operation("checkResetContentHeightByBottom", &Self::checkResetContentHeightByBottom);
    it.operation("bAtDataBottom", &Self::bAtDataBottom);
    it.operation("findViewBottomDataID", &Self::findViewBottomDataID);
    it.operation("needAddRenderItem", &Self::needAddRenderItem);
    it.operation("outViewportNum", &Self::outViewportNum);
    it.field("_bBaseBottom", &Self::bBaseBottom);
    it.field("_scrollEvtTime", &Self::scrollEvtTime);
    it.property("bBaseBottom", &Self::bBaseBottom);
    it.property(
        "scrollEvtTime", +[](Self& self) { return self.scrollEvtTime; },
        +[](Self& self, float seconds) {
            self.forceInit();
            self.scrollEvtTime = seconds;
        });
    it.property("voTableID", &Self::voTableID);
    it.property("bottomDataNum", &Self::bottomDataNum);
    it.property("notSendOnScrollEvt", &Self::notSendOnScrollEvt);
    it.property("itemRendererClassLua", &Self::itemRendererClassLua);
    // resetContentByBottom sets it on a cut; a script can take it back here.
    it.property(
        "bNeedEndDrag", +[](Self& self) { return self.bNeedEndDrag; },
        +[](Self& self, bool needed) { self.bNeedEndDrag = needed; });
}
DORVO_CLASS(DorvoChatTextAreaScroll);

}  // namespace dorvo
