#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class IItemOwner;

/// A widget in a container. A drag that begins on it either takes it along, above everything else, or goes to its
/// owner, so that a list scrolls wherever it is touched.
class DorvoDragComponent : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoDragComponent>& it);

    /// "owner" to scripts; none while it shows no entry. To take drags it is an `IItemOwner` too.
    const Ref<DorvoComponent>& container() const { return _owner; }
    void setContainer(const Ref<DorvoComponent>& container) { _owner = container; }
    /// It follows the pointer itself.
    bool dragEnable() const { return _dragEnable; }
    void setDragEnable(bool enable);
    /// It is following the pointer now.
    bool isLifted() const { return isLifted_; }

    void onBeginDrag(PointerEventData& event) override;
    void onMoveDrag(PointerEventData& event) override;
    void onEndDrag(PointerEventData& event) override;

    bool laterDragDropRelease_bool = false;  // for the scripts

protected:
    // What takes presses would swallow drags, so it takes those as well.
    void createClickEvent() override;
    void createMouseDownHandle() override;
    void createMouseUpHandle() override;

    // Of its own drag.
    virtual void onBeginDragImpl() {}
    virtual void onDragImpl() {}
    virtual void onEndDragImpl() {}

    IItemOwner* itemOwner() const;
    void onEnd() override;

private:
    void lift();
    void follow(const PointerEventData& event);
    void drop();

    Ref<DorvoComponent> _owner;
    Ref<Transform> preParent;
    // A list may give the item another entry, or none, under the finger: the drag stays with whom it began.
    Ref<IItemOwner> dragTaker_;
    bool _dragEnable = false;
    bool isLifted_ = false;
};

}  // namespace dorvo
