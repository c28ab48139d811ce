/*
 * Splits a list into numbered pages and hands listeners the items of the page they are on. The
 * data setters count the pages and then call changePage, as do the two buttons and the currPage
 * property, so the page moves and the event is sent in one place. The list is shared with the
 * caller, not copied: later changes to it show in getDataByPage, but the page count stays until
 * the data is set again.
 */
#include "ui/widgets/controls/DorvoPageBar.h"

#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "engine/object/Collections.h"
#include "engine/script/ScriptFunction.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/DorvoText.h"

namespace dorvo {
namespace {

Ref<List> valuesOf(const ScriptTable& table) {
    Ref<List> values = table.toList();
    // Taken before the loop, because the list grows inside it.
    const std::int64_t inSequence = std::ssize(values->items);
    for (const auto& [key, value] : table.entries()) {
        const std::int64_t index = key.int64();
        // Skips what toList has already brought. With three values in sequence, key 2 is skipped,
        // while 7, 2.5 or a name is added at the end. The last comparison is what catches 2.5,
        // whose whole part lies in the range.
        if (index < 1 || index > inSequence || key != Value(index)) values->items.push_back(value);
    }
    return values;
}

}  // namespace

void DorvoPageBar::myAwake() {
    DorvoComponent::myAwake();
    if (isComplete()) {
        btnPre()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoPageBar::onPrevious});
        btnNext()->addEventListener(DorvoEventEnum::onClickEvent, {this, &DorvoPageBar::onNext});
    } else {
        trace("DorvoPageBar 没有获取到固定的子组件");
    }
    if (size <= 0) trace("DorvoPageBar 没有设置每页显示几条数据");
}

void DorvoPageBar::setData(const Ref<List>& items, std::int32_t firstPage) {
    datas_ = items;
    // Makes any page count as new, so that fresh data sends an event even when the same page
    // number is wanted again.
    currPage_ = 0;
    // Rounds up: 10 items at 4 a page give (10 + 3) / 4 = 3 pages. No list, or a size of 0 or
    // less, gives 0 pages, and changePage then does nothing.
    maxPage_ = items && size > 0 ? static_cast<std::int32_t>((std::ssize(items->items) + size - 1) / size) : 0;
    changePage(firstPage);
}

void DorvoPageBar::setDataProviderLua(const Ref<ScriptTable>& table, std::int32_t firstPage) {
    setData(table ? valuesOf(*table) : nullptr, firstPage);
}

void DorvoPageBar::changePage(std::int32_t wanted) {
    forceInit();
    // With 3 pages, 0 becomes 1 and 9 becomes 3. A click on an arrow at either end therefore lands
    // on the current page and sends nothing.
    const std::int32_t number = nearestPage(wanted);
    if (number <= 0 || number == currPage_) return;
    // Set before the event goes out, so a listener that asks for currPage gets the new page.
    currPage_ = number;
    if (isComplete()) showPage();
    // Sent even if the text or a button is missing; only the display needs them.
    dispatchEvent(create<DorvoEvent>(DorvoEventEnum::onChangeEvent, getDataByPage(number)));
    trace("页数:" + std::to_string(number));
}

void DorvoPageBar::showPage() {
    page()->setText(std::to_string(currPage_) + "/" + std::to_string(maxPage_));
    if (!isHuiDu) return;
    btnPre()->setEnabled(currPage_ > 1);
    btnNext()->setEnabled(currPage_ < maxPage_);
}

Ref<List> DorvoPageBar::getDataByPage(std::int32_t wanted) const {
    // Held in 64 bits, so that the product with the size below can't overflow.
    const std::int64_t number = nearestPage(wanted);
    if (number <= 0 || !datas_) return nullptr;
    // The list, or the size, may have changed since the pages were counted.
    const std::vector<Value>& items = datas_->items;
    // Where a number of pages ends, kept within the list. With 10 items at 4 a page, page 2 runs
    // from 4 to 8 and page 3 from 8 to 10. The last page runs to the end of the list, so items
    // added since the count appear there.
    auto endOf = [&](std::int64_t pages) {
        return items.begin() + std::min<std::int64_t>(pages * std::max(size, 0), std::ssize(items));
    };
    return create<List>(std::vector<Value>(endOf(number - 1), number == maxPage_ ? items.end() : endOf(number)));
}

void DorvoPageBar::describe(ClassOf<DorvoPageBar>& it) {
    it.extends<DorvoComponent>();
    it.field("size", &DorvoPageBar::size);
    it.field("isHuiDu", &DorvoPageBar::isHuiDu);
    it.property("currPage", &DorvoPageBar::currPage, &DorvoPageBar::changePage);
    // A pointer to a method loses its default arguments, so these two begin at page 1 through a
    // lambda. setDataProviderLua1 takes the page from the script.
    it.operation("setData", +[](DorvoPageBar& self, Ref<List> items) { self.setData(items); });
    it.operation(
        "setDataProviderLua", +[](DorvoPageBar& self, Ref<ScriptTable> table) { self.setDataProviderLua(table); });
    it.operation("setDataProviderLua1", &DorvoPageBar::setDataProviderLua);
    it.operation("changePage", &DorvoPageBar::changePage);
    it.operation("getDataByPage", &DorvoPageBar::getDataByPage);
    it.operation("getMaxPage", &DorvoPageBar::getMaxPage);
    it.holds(&DorvoPageBar::datas_);
}
DORVO_CLASS(DorvoPageBar);

}  // namespace dorvo
