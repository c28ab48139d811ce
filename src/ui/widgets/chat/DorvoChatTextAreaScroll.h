#pragma once
#include <set>

#include "ui/DragRebasing.h"
#include "ui/widgets/chat/DorvoChatTextAreaBase.h"

namespace dorvo {

/// A chat of any length with at most `maxTotal` renderers. It knows only how high each message is, by data id from 1
/// for the oldest. Its content, whose pivot is its top left corner, is as high as all of them would be.
///
/// The scripts say what the renderers show, by `addMsgFront` and `addMsgBack`: first in "chatScrollManager.itemLoadOK",
/// then in "chatScrollManager.scrollUp" and "scrollDown", which are told the outermost data id and how many renderers
/// are free. Near either end it sends "boxQueryNewDataEvent"; that and "onScrollEvent" carry 0 for down and 1 for up.
///
/// What the player reads stays where it is when other lines come, go or change their height.
class DorvoChatTextAreaScroll : public DorvoChatTextAreaBase, public DragRebasing {
public:
    static void describe(ClassOf<DorvoChatTextAreaScroll>& it);

    // The history. A data id that it doesn't have is logged, and nothing else happens.
    /// Begins anew with so many messages, and loads the template.
    void initDataList(std::int32_t count);
    /// So many newer ones.
    void addDataList(std::int32_t count);
    /// 0 until it is measured.
    std::int32_t getDataVOHeight(std::int32_t dataId) const;
    void setDataVOHeight(std::int32_t dataId, std::int32_t height);
    /// Also forgets the heights.
    void clear() override;

    // The lines. `d` is what the scripts know the message by.
    void addMsgFront(std::int32_t d, std::int32_t dataId) { addMsg(End::front, d, dataId); }
    void addMsgBack(std::int32_t d, std::int32_t dataId) { addMsg(End::back, d, dataId); }
    /// Fills and measures its line again, if it has one.
    void refreshMsg(std::int32_t d, std::int32_t dataId);

    // The layout.
    void resetContent();
    void resetContentByTop();
    /// The content only grows, until the oldest message comes into view: then it is cut to what is needed.
    void resetContentByBottom();
    std::int32_t getCurContentByBottomNeedHeight();
    void checkResetContentHeightByBottom();

    // The view.
    /// One of the newest `bottomDataNum` messages is in it.
    bool bAtDataBottom();
    /// Of the lowest line that isn't below it; -1 when there is none.
    std::int32_t findViewBottomDataID();
    /// Whether the first line is wholly above it, or the last one wholly below. True without lines.
    bool needAddRenderItem(bool up);
    std::int32_t outViewportNum(bool up);
    void onScroll() override;

    std::int32_t voTableID = -1;  // what the scripts know this chat by
    std::int32_t bottomDataNum = 5;
    bool bBaseBottom = true;          // laid out from the newest message upwards
    bool notSendOnScrollEvt = false;  // the next move of the view isn't heard
    float scrollEvtTime = -1;         // the least seconds between two "onScrollEvent"; 0 or less for none
    std::optional<std::string> itemRendererClassLua;  // for the scripts

protected:
    void myAwake() override;
    void _onABItemLoadOK() override;

private:
    /// A line that is being read, and where it was in the content.
    struct Bookmark {
        Ref<DorvoItemRender> renderer;
        float y = 0;
    };
    std::int32_t messageCount() const { return static_cast<std::int32_t>(dataVOHeight.size()); }
    bool hasMessage(std::int32_t dataId) const { return dataId >= 1 && dataId <= messageCount(); }
    bool checkMessage(std::int32_t dataId) const;
    bool checkCount(std::int32_t count) const;
    void addMsg(End end, std::int32_t d, std::int32_t dataId);

    bool hasView();
    std::int32_t storedHeight(const DorvoItemRender& renderer) const;
    std::int32_t settledHeight(const Ref<DorvoItemRender>& renderer);
    std::int64_t heightBefore() const;
    std::int64_t heightAfter() const;
    void place(DorvoItemRender& renderer, std::int64_t top);
    Bookmark bookmark(End end) const;
    void shiftView(float by);

    std::int32_t offset() const;
    std::int32_t contentHeight() const;
    std::int32_t viewHeight() const;
    bool isOutside(DorvoItemRender& renderer, bool up) const;
    bool showsOldest() const;
    void scrolled(bool down);
    void sendQueryDataEvent(bool bottom);
    void sendOnScrollEvent(bool bottom);

    std::vector<std::int32_t> dataVOHeight;  // at data id - 1
    std::int32_t defaultVOHeight = 0;        // counts for an older message that isn't measured
    std::set<std::int32_t> placed_;          // the data ids whose lines a layout has placed
    bool m_bCanCallLuaOnScroll = true;       // not from a new line until the next layout
    std::int32_t m_lastScrollPosY = 0;
    std::optional<float> queryTime, scrollTime;  // when each event was sent last
};

}  // namespace dorvo
