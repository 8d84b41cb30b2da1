#pragma once

#include "engine/layout/LayoutGroup.h"

namespace engine {

// Places the children of its object in rows of equal cells, from left to right and from top to bottom.
class GridGroup : public LayoutGroup {
    REGISTERED;

public:
    // What decides on the number of columns: the width of the group, or a count.
    enum class Constraint { Flexible, FixedColumns, FixedRows };

    glm::vec2 cellSize() const { return _cellSize; }
    void setCellSize(glm::vec2 size) { change(_cellSize, size); }
    glm::vec2 spacing() const { return _spacing; }
    void setSpacing(glm::vec2 spacing) { change(_spacing, spacing); }
    Constraint constraint() const { return _constraint; }
    void setConstraint(Constraint constraint) { change(_constraint, constraint); }
    int constraintCount() const { return _constraintCount; }
    void setConstraintCount(int count) { change(_constraintCount, count); }
    void setCentresLastRow(bool centre) { change(_centreLastRow, centre); }

    bool controlsWidth() const override { return true; }
    bool controlsHeight() const override { return true; }

private:
    LayoutWish widthWish(std::vector<Cell> &cells) const override;
    LayoutWish shareWidth(std::vector<Cell> &cells, float width) const override;
    void shareHeight(std::vector<Cell> &cells, glm::vec2 room) const override;

    int columnsWithin(float width, int cells) const;
    float widthOf(int columns) const;
    float heightOf(int rows) const;

    glm::vec2 _cellSize{100};
    glm::vec2 _spacing{0};
    Constraint _constraint = Constraint::Flexible;
    int _constraintCount = 2;
    bool _centreLastRow = false; // below the others, when it has fewer cells
};

} // namespace engine
