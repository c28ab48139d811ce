/*
 * Collects the cells among its children and passes calls on to them by index. myAwake fills the
 * list once and gives each cell its accordion, type and index; the public calls reach it through
 * forceInit, so they also work before the widget's normal start. Events run the other way: a cell
 * that opens or closes calls back here, and the accordion sends the event with that cell's index.
 */
#include "ui/widgets/lists/boxes/DorvoAccordion.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/Text.h"
#include "ui/widgets/lists/boxes/DorvoAccordionCell.h"

namespace dorvo {

void DorvoAccordion::myAwake() {
    DorvoComponent::myAwake();
    for (std::int32_t i = 0; i < getChildCount(); ++i) {
        // A child that is no cell still takes an empty entry, so that an index here is also the
        // child's index. With three children of which the second is no cell, the cells are 0 and
        // 2, and getCell(1) gives none.
        Cell cell = cells.emplace_back(getChild(i)->sceneObject().get<DorvoAccordionCell>());
        if (!cell) {
            LogError("a child of an accordion is no cell", getChild(i)->sceneObject().path());
            continue;
        }
        cell->acc = Ref<DorvoAccordion>(this);
        cell->showType = _showType;
        cell->setIndex(i);
    }
}

// Returns a copy, so a loop over it isn't disturbed if a listener changes the accordion while
// cells open or close.
std::vector<DorvoAccordion::Cell> DorvoAccordion::allCells() {
    forceInit();
    std::vector<Cell> all = cells;
    std::erase_if(all, [](const Cell& cell) { return !cell; });
    return all;
}

DorvoAccordion::Cell DorvoAccordion::getCell(std::int32_t index) {
    forceInit();
    if (index < 0) LogError("an accordion has no cell", index);
    // An index past the end gives none without a log; only a negative one is logged.
    return index >= 0 && index < std::ssize(cells) ? cells[index] : nullptr;
}

void DorvoAccordion::setExpand(std::int32_t index, bool open) {
    if (Cell cell = getCell(index)) cell->setExpand(open);
}

void DorvoAccordion::setOtherExpand(bool open, const Cell& except) {
    // The list has no empty entries, so an empty `except` matches no cell and all are set.
    // hasEnded is asked again for each cell, because a listener to an earlier cell's event may
    // have ended the accordion.
    for (const Cell& cell : allCells())
        if (cell != except && !hasEnded()) cell->setExpand(open);
}

void DorvoAccordion::setLabel(std::int32_t index, const std::string& title) {
    if (Cell cell = getCell(index)) cell->setLabel(title);
}

void DorvoAccordion::setLabels(const std::string& titles) {
    forceInit();
    const std::vector<std::string> parts = text::split(titles, ",");
    // Checked before the first label is set, so too few titles change nothing. Surplus titles are
    // ignored, and an empty entry uses up its title: "a,b,c" gives "c" to cell 2 even if child 1
    // is no cell.
    if (parts.size() < cells.size()) return LogError("an accordion needs a title for every cell", titles);
    for (std::int32_t i = 0; i < std::ssize(cells); ++i) setLabel(i, parts[i]);
}

void DorvoAccordion::setColor(Color32 color) {
    for (const Cell& cell : allCells()) cell->selectColor = color;
}

void DorvoAccordion::setNorColor(Color32 color) {
    for (const Cell& cell : allCells()) cell->setNormalColor(color);
}

void DorvoAccordion::setType(std::int32_t type) {
    // Kept here as well, since myAwake hands it to the cells when it takes them in.
    _showType = type;
    for (const Cell& cell : allCells()) cell->showType = type;
}

void DorvoAccordion::sendAccordionEvent(std::int32_t index) {
    forceInit();
    sendEvent(DorvoEventEnum::accordionEvent, index);
}

void DorvoAccordion::sendAccordionShrinkEvent(std::int32_t index) {
    forceInit();
    sendEvent(DorvoEventEnum::accordionShrinkEvent, index);
}

void DorvoAccordion::describe(ClassOf<DorvoAccordion>& it) {
    it.extends<DorvoComponent>();
    it.operation("getCell", &DorvoAccordion::getCell);
    it.operation("setExpand", &DorvoAccordion::setExpand);
    it.operation("setAllExpand", &DorvoAccordion::setAllExpand);
    it.operation("setOtherExpand", &DorvoAccordion::setOtherExpand);
    it.operation("setLabel", &DorvoAccordion::setLabel);
    it.operation("setLabels", &DorvoAccordion::setLabels);
    it.operation("setNorColor", &DorvoAccordion::setNorColor);
    it.operation("setType", &DorvoAccordion::setType);
    it.operation("sendAccordionEvent", &DorvoAccordion::sendAccordionEvent);
    it.operation("sendAccordionShrinkEvent", &DorvoAccordion::sendAccordionShrinkEvent);
    it.field("isTogether", &DorvoAccordion::isTogether);
    it.field("_showType", &DorvoAccordion::_showType);
    it.holds(&DorvoAccordion::cells);
}
DORVO_CLASS(DorvoAccordion);

}  // namespace dorvo
