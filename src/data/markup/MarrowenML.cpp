/*
 * Makes expressions from cells and holds what the kinds of expression share: switching events on,
 * measuring progress against a target, and judging a grant. The measures rest on the virtual
 * `progress`, `target` and `relativeOffset`. Events can be switched on once, and no more after
 * disposal.
 */
#include "data/markup/MarrowenML.h"

#include "data/markup/MarrowenMLNode.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/rows/Reading.h"
#include "data/tables/ValueLookup.h"

#include <cmath>

using namespace engine;

namespace {

// The cell token that an expression consists of; none when it is anything else.
std::shared_ptr<MarrowenMLLeafCell> onlyCell(const std::vector<MarrowenML::ML> &tokens) {
    return tokens.size() == 1 ? std::dynamic_pointer_cast<MarrowenMLLeafCell>(tokens[0]) : nullptr;
}

// 0 of 0 counts as all of it.
double share(double progress, double target) {
    return progress == 0 && target == 0 ? 1 : progress / target;
}

} // namespace

MarrowenML::Node MarrowenML::Make(const Value &cell, int funcLevel, const Who &who, const ValueList &vars) {
    // The cell may stand for another value, so it is looked up first. A result that is neither
    // text nor list becomes "0", which is never affordable.
    const Value ml = ValueLookup::Lookup(cell);
    if (ml.isText())
        return std::make_shared<MarrowenMLNode>(ml, funcLevel, who, vars);
    return std::make_shared<MarrowenMLNode>(ml.isList() ? ml : Value("0"), 1, nullptr, ValueList());
}

MarrowenML::Node MarrowenML::Make(const ValueList &tokens, int funcLevel, const Who &who, const ValueList &vars) {
    return std::make_shared<MarrowenMLNode>(tokens, funcLevel, who, vars);
}

bool MarrowenML::HasMarrowenMLContent(std::string_view marrowenML) {
    return !marrowenML.empty() && marrowenML != "[]" && marrowenML != "0";
}

void MarrowenML::activateEvents(float eventFrequency) {
    if (_events || _disposed)
        return;
    _events = true;
    // Set first, so that the frequency is in place when listeners are added.
    setEventFrequency(eventFrequency);
    addEventListeners();
}

void MarrowenML::dispose() {
    _disposed = true;
    removeEventListeners();
}

float MarrowenML::progressPercent() {
    // 12 of 10 would give 1.2 and 3 of 0 infinity; both are cut to 1.
    return std::clamp(float(share(float(progress()), float(target()))), 0.0f, 1.0f);
}

double MarrowenML::progressHuman() {
    return progress() - relativeOffset();
}

double MarrowenML::targetHuman() {
    return target() - relativeOffset();
}

float MarrowenML::progressPercentHuman() {
    // When counting began at 50, a progress of 70 towards 100 is 20 of 50, so 0.4.
    return float(share(progressHuman(), targetHuman()));
}

void MarrowenML::setDisplayFlags(int set) {
    for (const ML &token : tokens())
        if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token))
            if (const Value *display = cell->data().find("display"); display && reading::wholeNumber(*display) == 0)
                cell->setData("display", set);
}

bool MarrowenML::wouldBeResolvedBy(const ML &other) {
    if (canAfford())
        return true;
    const auto mine = onlyCell(tokens());
    const auto granted = onlyCell(other->tokens());
    // Only two single cells for the same column of the same row can be compared; other pairs give
    // true. With 70 of 100 at hand, a grant of 20 falls short and one of 30 is just enough.
    return !mine || !granted || mine->rowKey() != granted->rowKey() || mine->rowSet() != granted->rowSet() ||
           mine->column() != granted->column() || target() <= progress() + other->target();
}
