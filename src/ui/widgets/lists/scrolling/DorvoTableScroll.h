#pragma once
#include "ui/widgets/lists/scrolling/DorvoGridScroll.h"

namespace dorvo {

/// A list of rows of which one can be open: the rows below it make room for a band, in which one of its panels shows.
/// The row closes when it leaves the view, and with each new list. A new list starts at the top.
class DorvoTableScroll : public DorvoGridScroll {
public:
    static void describe(ClassOf<DorvoTableScroll>& it);

    /// Opens a row; a height of 0 closes it. A type that has no panel is logged and ignored.
    void setInfo(std::int32_t row, std::int32_t height, std::int32_t itemType);
    /// Another height for the row that is open, whichever is named.
    void setInfoAuto(std::int32_t row, std::int32_t height);
    /// Opens a row with the panel that was shown last, and scrolls it to the top.
    void showSelectInfo(std::int32_t row, std::int32_t height);
    /// Sizes the content and places all rows anew.
    void refreshPos();

    double lineStart(int axis, std::int32_t line) const override;
    void setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col) override;
    /// With `isClear` it is placed as if no row were open.
    void setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col, bool isClear);
    /// It asks for more only towards the end, and sends no scroll events.
    void onScroll(bool bNeedSendQueryEvent) override;

    /// The panel of item type 1, of type 2, and so on. One hangs with its pivot `addHeight` below the top of its row.
    std::vector<Ref<Transform>> InfoArr;
    std::int32_t selectRow = -1;
    std::int32_t addHeight = 0;  // of the band; 0 while no row is open
    float scaleVuale = 1.5f;     // for the scripts

protected:
    void myAwake() override;
    void initView() override;
    bool spreadsFirstList() const override { return false; }
    double contentLength() const override;
    void initChildRect() override;

private:
    Ref<Transform> panelOf(std::int32_t itemType) const;
    void hidePanels();
    double topRow();
    void closeOutside(std::int32_t firstRow);

    std::int32_t currItemType = 1;
};

}  // namespace dorvo
