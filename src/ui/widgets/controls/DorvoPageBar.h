#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoButton;
class DorvoText;
class List;
class ScriptTable;

/// Cuts a list into pages, counted from 1. Below it are the text "page" and the buttons "btnPre" and "btnNext".
///
/// Each new page sends "onChangeEvent" with the list of its items.
class DorvoPageBar : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoPageBar>& it);

    /// Begins anew, at a page.
    void setData(const Ref<List>& items, std::int32_t firstPage = 1);
    /// The same with the values of a table: its sequence first.
    void setDataProviderLua(const Ref<ScriptTable>& table, std::int32_t firstPage = 1);

    /// 0 before the first.
    std::int32_t currPage() const { return currPage_; }
    std::int32_t getMaxPage() const { return maxPage_; }
    // Both take the nearest page there is.
    void changePage(std::int32_t wanted);
    Ref<List> getDataByPage(std::int32_t wanted) const;

    std::int32_t size = 0;  // items on a page
    bool isHuiDu = false;   // an arrow that leads nowhere is disabled

protected:
    void myAwake() override;

private:
    bool isComplete() const { return page() && btnPre() && btnNext(); }
    std::int32_t nearestPage(std::int32_t wanted) const { return std::min(std::max(wanted, 1), maxPage_); }
    void showPage();
    void onPrevious(DorvoEvent&) { changePage(currPage_ - 1); }
    void onNext(DorvoEvent&) { changePage(currPage_ + 1); }

    WidgetPart<DorvoText> page{this, "page"};
    WidgetPart<DorvoButton> btnPre{this, "btnPre"}, btnNext{this, "btnNext"};
    Ref<List> datas_;
    std::int32_t currPage_ = 0, maxPage_ = 0;
};

}  // namespace dorvo
