#pragma once
#include "engine/object/Finite.h"
#include "engine/ui/layout/LayoutGroup.h"

namespace dorvo {

/// Places its children in rows and columns of one size, row by row from the top left, or column by column.
class GridLayoutGroup : public LayoutGroup {
public:
    static void describe(ClassOf<GridLayoutGroup>& it);

    Vector2 cellSize() const { return cellSize_; }
    void setCellSize(Vector2 size) { change(cellSize_, finite(size, "cellSize")); }
    Vector2 spacing() const { return spacing_; }
    void setSpacing(Vector2 spacing) { change(spacing_, finite(spacing, "spacing")); }
    /// As many columns as there is room for, or a fixed count of columns or rows.
    enum class Constraint { flexible, fixedColumns, fixedRows };
    Constraint constraint() const { return constraint_; }
    void setConstraint(Constraint constraint) { change(constraint_, constraint); }
    std::int32_t constraintCount() const { return count_; }
    void setConstraintCount(std::int32_t count) { change(count_, std::max(count, 1)); }
    /// Which is filled first: 0 a row, 1 a column.
    std::int32_t startAxis() const { return startAxis_; }
    void setStartAxis(std::int32_t axis) { change(startAxis_, axis == 1 ? 1 : 0); }

    WantedSize wantedSize(int axis) const override;
    void layOut(int axis) override;

private:
    /// How many columns and rows so many children take.
    std::array<int, 2> counts(int children) const;

    Vector2 cellSize_{100}, spacing_{0};
    Constraint constraint_ = Constraint::flexible;
    std::int32_t count_ = 1, startAxis_ = 0;
};

}  // namespace dorvo
