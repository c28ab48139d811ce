#pragma once

namespace dorvo {

class DorvoItemRender;
class PointerEventData;

/// What a widget that owns items does about the drags that begin on them.
class IItemOwner {
public:
    virtual ~IItemOwner() = default;

    // The drag of an item that can't be moved itself: a list scrolls by it.
    virtual void onItemDragBegin(PointerEventData& event) {}
    virtual void onItemDrag(PointerEventData& event) {}
    virtual void onItemDragEnd(PointerEventData& event) {}

    // An item that can be moved is taken out, and let go again.
    virtual void onItemLifted() {}
    virtual void onItemDropped() {}
    /// Gives it back the place that it has among the others.
    virtual void putBack(DorvoItemRender& item) {}
};

}  // namespace dorvo
