#pragma once

#include "editor/selection/SelectionManager.h"

// A rule that lines up the stacks of a multi-selection. The toolbar makes one for each use, and `AlignmentManager`
// gathers the reference positions that it needs.
class Alignment {
public:
    virtual ~Alignment() = default;

    void addPosition(glm::vec2 position) { _alignmentPositions.push_back(position); }
    // Whether it has its positions and there is a multi-selection, which it then takes as the stacks to move.
    bool checkAlignmentReady();
    virtual void align() {} // does nothing unless it is ready

protected:
    enum Axis { X, Y };

    explicit Alignment(std::size_t positionsRequired) : _alignmentPositionsReq(positionsRequired) {}
    void takeFromReference(Axis axis);
    void spreadAlong(Axis axis);

private:
    std::size_t _alignmentPositionsReq;
    std::vector<glm::vec2> _alignmentPositions;
    std::shared_ptr<SelectionManager::Stacks> _toAlign;
};

// One row through the reference.
class HorizontalAlignment : public Alignment {
public:
    HorizontalAlignment() : Alignment(1) {}
    void align() override { takeFromReference(Y); }
};

// One column through the reference.
class VerticalAlignment : public Alignment {
public:
    VerticalAlignment() : Alignment(1) {}
    void align() override { takeFromReference(X); }
};

// Even steps from the leftmost stack to the rightmost.
class HorizontalSpacingAlignment : public Alignment {
public:
    HorizontalSpacingAlignment() : Alignment(0) {}
    void align() override { spreadAlong(X); }
};

// Even steps from the lowest stack to the highest.
class VerticalSpacingAlignment : public Alignment {
public:
    VerticalSpacingAlignment() : Alignment(0) {}
    void align() override { spreadAlong(Y); }
};
