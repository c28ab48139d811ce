#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoAccordionCell;

/// Its children are cells that open and close. It sends "accordionEvent" and "accordionShrinkEvent" with their index.
///
/// It takes in the cells that it has at its first use, or at the first click on one of them.
class DorvoAccordion : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoAccordion>& it);
    void onStart() override {}
    using Cell = Ref<DorvoAccordionCell>;

    /// None when there is no such cell.
    Cell getCell(std::int32_t index);
    void setExpand(std::int32_t index, bool open);
    void setAllExpand(bool open) { setOtherExpand(open, nullptr); }
    void setOtherExpand(bool open, const Cell& except);

    void setLabel(std::int32_t index, const std::string& title);
    /// A title for every cell, with "," between them.
    void setLabels(const std::string& titles);
    /// Of the titles of cells that open from now on.
    void setColor(Color32 color) override;
    void setNorColor(Color32 color);
    /// The `showType` of all cells.
    void setType(std::int32_t type);

    void sendAccordionEvent(std::int32_t index);
    void sendAccordionShrinkEvent(std::int32_t index);

    bool isTogether = true;  // a click that opens a cell closes the others
    std::int32_t _showType = 0;

protected:
    void myAwake() override;

private:
    /// Those that are still there.
    std::vector<Cell> allCells();

    std::vector<Cell> cells;  // none for a child that is no cell
};

}  // namespace dorvo
