/*
 * Lays children out as equal cells in a grid, where the number of columns decides all the rest.
 * Both shareWidth() and shareHeight() ask columnsWithin() for it instead of storing it, so they
 * must get the same width and the same cells to agree on the rows. Cells are filled by index: i %
 * columns is the column, i / columns the row.
 */
#include "engine/layout/GridGroup.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(GridGroup, LayoutGroup) {
    field("cellSize", &GridGroup::_cellSize);
    field("spacing", &GridGroup::_spacing);
    field("constraint", &GridGroup::_constraint);
    field("constraintCount", &GridGroup::_constraintCount);
    field("centreLastRow", &GridGroup::_centreLastRow);
}

namespace {
// Rounds up: 7 cells in 3 columns make (7 + 2) / 3 = 3 rows, and no cells make 0. There must be at
// least 1 column, which columnsWithin() ensures.
int rowsFor(int cells, int columns) {
    return (cells + columns - 1) / columns;
}
} // namespace

// Without the padding.
float GridGroup::widthOf(int columns) const {
    return float(columns) * _cellSize.x + float(std::max(columns - 1, 0)) * _spacing.x;
}

float GridGroup::heightOf(int rows) const {
    return float(rows) * _cellSize.y + float(std::max(rows - 1, 0)) * _spacing.y;
}

int GridGroup::columnsWithin(float width, int cells) const {
    const int count = std::max(_constraintCount, 1);
    if (_constraint == Constraint::FixedColumns)
        return count;
    if (_constraint == Constraint::FixedRows)
        return std::max(rowsFor(cells, count), 1);
    constexpr float rounding = 0.001f; // a row that just fits must not break
    const float step = _cellSize.x + _spacing.x;
    // n columns take n * step - spacing, so one spacing is added before dividing: cells of 100
    // with gaps of 10 in an inner width of 320 give 330 / 110 = 3. The lower bound on the step
    // keeps the divisor positive.
    const float fitting = (width - float(padding().horizontal()) + _spacing.x + rounding) / std::max(step, 1.0f);
    // Clamped while still a float, so that the conversion to int can't overflow.
    return int(std::clamp(fitting, 1.0f, float(std::max(cells, 1))));
}

// A flexible grid can do with one column, and would like to be about as wide as it is high.
LayoutWish GridGroup::widthWish(std::vector<Cell> &cells) const {
    const int count = int(cells.size());
    const float sides = float(padding().horizontal());
    if (_constraint == Constraint::Flexible)
        return {sides + widthOf(std::min(count, 1)), sides + widthOf(int(std::ceil(std::sqrt(float(count))))), 0};
    // The width of 0 has no effect, since the fixed constraints don't look at it.
    const float width = sides + widthOf(columnsWithin(0, count));
    return {width, width, 0};
}

LayoutWish GridGroup::shareWidth(std::vector<Cell> &cells, float width) const {
    const int count = int(cells.size());
    const int columns = columnsWithin(width, count);
    const float spare = width - float(padding().horizontal()) - widthOf(std::min(columns, count));
    const float start = float(padding().left) + spare * roomBefore(alignment()).x;
    // With 7 cells in 3 columns this is 7 - 2 * 3 = 1; a full last row gives 3 and thus no indent.
    const int inLastRow = count - (rowsFor(count, columns) - 1) * columns;
    const float indent = _centreLastRow ? (widthOf(std::min(columns, count)) - widthOf(inLastRow)) / 2 : 0;
    for (int i = 0; i < count; ++i) {
        cells[std::size_t(i)].place.x = start + float(i % columns) * (_cellSize.x + _spacing.x);
        if (i >= count - inLastRow)
            cells[std::size_t(i)].place.x += indent;
        cells[std::size_t(i)].size = _cellSize;
    }
    const float height = float(padding().vertical()) + heightOf(rowsFor(count, columns));
    return {height, height, 0};
}

void GridGroup::shareHeight(std::vector<Cell> &cells, glm::vec2 room) const {
    const int count = int(cells.size());
    const int columns = columnsWithin(room.x, count);
    const float spare = room.y - float(padding().vertical()) - heightOf(rowsFor(count, columns));
    const float start = float(padding().top) + spare * roomBefore(alignment()).y;
    for (int i = 0; i < count; ++i)
        cells[std::size_t(i)].place.y = start + float(i / columns) * (_cellSize.y + _spacing.y);
}

} // namespace engine
