#pragma once

namespace dorvo {

class DorvoContainerComponent;
class DorvoScrollContainerBase;

/// How a container shows its selected entry. The container owns it.
class DorvoSelectWrapBase {
public:
    virtual ~DorvoSelectWrapBase() = default;
    virtual void setSelectedIndex() = 0;
};

/// Marks its item.
class DorvoSelectWarpNoScoll final : public DorvoSelectWrapBase {
public:
    explicit DorvoSelectWarpNoScoll(DorvoContainerComponent& container) : container(container) {}
    void setSelectedIndex() override;

private:
    DorvoContainerComponent& container;
};

/// First brings the entry into view, so that it has an item to mark.
class DorvoSelectWarpBaseScroll : public DorvoSelectWrapBase {
public:
    explicit DorvoSelectWarpBaseScroll(DorvoScrollContainerBase& container) : container(container) {}
    void setSelectedIndex() override;

protected:
    virtual void scrollToSelectItem() = 0;

    DorvoScrollContainerBase& container;
};

/// Scrolls no further than it takes to show all of it.
class DorvoSelectWarpScroll final : public DorvoSelectWarpBaseScroll {
public:
    using DorvoSelectWarpBaseScroll::DorvoSelectWarpBaseScroll;

private:
    void scrollToSelectItem() override;
    void scrollAlong(int axis);
};

}  // namespace dorvo
