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

/// First scrolls no further than it takes to show all of it.
class DorvoSelectWarpScroll final : public DorvoSelectWrapBase {
public:
    explicit DorvoSelectWarpScroll(DorvoScrollContainerBase& container) : container(container) {}
    void setSelectedIndex() override;

private:
    void scrollToSelectItem(int axis);

    DorvoScrollContainerBase& container;
};

}  // namespace dorvo
