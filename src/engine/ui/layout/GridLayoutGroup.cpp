/*
 * Asks for the size of a grid of equal cells and places the children in it. Both wantedSize and
 * layOut take the number of columns and rows from counts, which for a flexible grid reads the
 * present width. So the width has to be settled before the height is asked for.
 */
#include "engine/ui/layout/GridLayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

std::array<int, 2> GridLayoutGroup::counts(int children) const {
    // Rounds up, so that a partly filled line counts: 7 children in lines of 3 make 2 + 1 = 3
    // lines.
    auto linesOf = [&](int length) { return children / length + (children % length > 0); };
    if (constraint_ == Constraint::fixedRows) return {linesOf(count_), count_};
    int columns = count_;
    if (constraint_ == Constraint::flexible) {
        float step = cellSize_.x + spacing_.x;
        // The last column needs no spacing behind it, so one spacing is added to the room: cells
        // of 100 with spacing 10 in a room of 320 give 330 / 110 = 3 columns. The 0.001 keeps
        // rounding from costing a column that fits exactly. Without a positive step all children
        // go in one row.
        float fitting = step > 0 ? (room(0) + spacing_.x + 0.001f) / step : children;
        columns = fitting >= 1 ? static_cast<int>(std::min(fitting, 1e6f)) : 1;
    }
    return {columns, linesOf(columns)};
}

WantedSize GridLayoutGroup::wantedSize(int axis) const {
    int children = static_cast<int>(this->children().size());
    int count = counts(children)[axis], least = count;
    // Free to break anywhere, it asks for a square and can do with a single column.
    if (constraint_ == Constraint::flexible && axis == 0) count = std::ceil(std::sqrt(children)), least = 1;
    auto length = [&](int cells) {
        // The spacing behind the last cell is taken off again; the maximum keeps zero cells from
        // giving a negative length.
        return paddingOf(axis) + std::max(cells * (cellSize_[axis] + spacing_[axis]) - spacing_[axis], 0.0f);
    };
    return {length(std::min(least, children)), length(std::min(count, children)), -1};
}

void GridLayoutGroup::layOut(int axis) {
    std::vector<Ref<RectTransform>> children = this->children();
    std::array<int, 2> counts = this->counts(static_cast<int>(children.size()));
    // Without children a count can be 0, and the divisions by the line length below need at least
    // 1.
    int all = static_cast<int>(children.size()), line = std::max(counts[startAxis_], 1);
    int used = axis == startAxis_ ? std::min(line, all) : all / line + (all % line > 0);
    float step = cellSize_[axis] + spacing_[axis];
    // What the used cells leave over is split by the alignment: room 320 less 210 for two cells
    // leaves 110, so centred cells start 55 further in.
    float first = firstPlace(axis) + (room(axis) - (used * step - spacing_[axis])) * alignment(axis);
    for (int i = 0; i < all; ++i)
        put(*children[i], axis, first + (axis == startAxis_ ? i % line : i / line) * step, cellSize_[axis]);
}

void GridLayoutGroup::describe(ClassOf<GridLayoutGroup>& it) {
    it.extends<LayoutGroup>();
    it.field("cellSize", &GridLayoutGroup::cellSize, &GridLayoutGroup::setCellSize);
    it.field("spacing", &GridLayoutGroup::spacing, &GridLayoutGroup::setSpacing);
    it.field("constraint", &GridLayoutGroup::constraint, &GridLayoutGroup::setConstraint);
    it.field("constraintCount", &GridLayoutGroup::constraintCount, &GridLayoutGroup::setConstraintCount);
    it.field("startAxis", &GridLayoutGroup::startAxis, &GridLayoutGroup::setStartAxis);
}
DORVO_CLASS(GridLayoutGroup);

}  // namespace dorvo
