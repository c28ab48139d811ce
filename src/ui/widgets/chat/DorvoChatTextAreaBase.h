#pragma once
#include "ui/widgets/chat/DorvoTextImgAreaBase.h"
#include "ui/widgets/lists/IItemOwner.h"

namespace dorvo {

class ItemTemplate;

/// Base of the chats whose messages stay in the scripts: a vertical scroll view with at most `maxTotal` renderers, all
/// made of one template. The script table `chatScrollManager` fills them. What it has been given until its first use
/// holds, also when that comes long after its start.
class DorvoChatTextAreaBase : public DorvoTextImgAreaBase, public IItemOwner {
public:
    static void describe(ClassOf<DorvoChatTextAreaBase>& it);
    void onStart() override {}

    /// Loads the template `s_createItemRenderer`. No line can be added before it is there.
    void startLoadItemAB();
    bool isItemRenderLoadOK() const;
    /// Makes all renderers idle.
    virtual void clear();

    // The view.
    Ref<ScrollRect> getScrollRectComponent() const;
    void enableScroll(bool on);
    void scrollToBottom() { scrollTo(0); }
    void scrollToTop() { scrollTo(1); }
    /// The view has moved, or its content has another size.
    virtual void onScroll() {}
    void onItemDragBegin(PointerEventData& event) override;
    void onItemDrag(PointerEventData& event) override;
    void onItemDragEnd(PointerEventData& event) override;

    // The renderers.
    void resetRenderSize(const Ref<DorvoItemRender>& renderer) const;
    /// Down to the lowest edge of anything in it.
    std::int32_t getItemRenderHeight(const Ref<DorvoItemRender>& renderer) const;
    /// How far a rectangle and all below it reach down in its parent; `least` at least.
    std::int32_t getItemMaxHeight(const Ref<Transform>& node, std::int32_t least) const;
    std::int32_t getTotalShowCell() const;
    /// Joined by ",".
    std::string getCurShowItemDataID() const;
    bool isCreateEnd() const { return getCurContentItemNum() >= maxTotal; }

    std::string s_createItemRenderer;
    std::int32_t maxTotal = 10;
    std::int32_t cellHeight = 80;   // no line is lower
    std::int32_t lineHeight = 30;   // of the rows in a message
    Ref<SceneObject> itemRenderer;  // for the scripts

    static inline bool loadItemRendererAsync = false;

protected:
    void myAwake() override;
    void onEnd() override;
    virtual void _onABItemLoadOK() {}

    enum class End { front, back };
    /// A renderer for a new line, at one end of `items`: an idle one, a new one, or the one from the other end. None
    /// before the template is there.
    Ref<DorvoItemRender> addRenderer(End end);
    /// Has the scripts fill it with their message `d`. False when they fail, which is logged.
    bool initItemRender(const Ref<DorvoItemRender>& renderer, std::int32_t d);
    /// What a layout gives a line.
    std::int32_t measure(const Ref<DorvoItemRender>& renderer) const;

    std::vector<Ref<DorvoItemRender>> cache_items;  // the idle ones

private:
    void _clear();
    void scrollTo(float position);
    void onValueChanged(const Value&) { onScroll(); }
    Ref<DorvoItemRender> getItemRender(bool fromBack);
    Ref<DorvoItemRender> createItemRenderer();

    Ref<ItemTemplate> template_;
    bool hasComplained_ = false;
};

}  // namespace dorvo
