/*
 * Turns a payout, which may be nested, into cells. `show` clears the old cells if asked, may
 * exchange power-ups for generic ones, and passes the result to `add`, which walks down to the
 * leaves and has `addCell` make a cell for each visible one. `clear` and `aToB` work on
 * `_chicklets`, the cells made here, while the empty state and `fitGrid` go by the children of the
 * object.
 */
#include "ui/rewards/MLDisplay.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/player/User.h"
#include "data/rows/Reading.h"
#include "engine/layout/GridGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(MLDisplay::Filter::Pair, Registered) {
    field("_key", &Pair::_key);
    field("_value", &Pair::_value);
}

REGISTER(MLDisplay::Filter, Registered) {
    field("_templateOverride", &Filter::_templateOverride).required();
    field("_pairs", &Filter::_pairs);
}

REGISTER(MLDisplay, MLDisplayBase) {
    field("_chickletTemplate", &MLDisplay::_chickletTemplate);
    field("_filters", &MLDisplay::_filters);
    field("_disableSpriteOverrides", &MLDisplay::_disableSpriteOverrides);
    field("_emptyState", &MLDisplay::_emptyState);
    field("_createSummary", &MLDisplay::_createSummary);
    field("_defaultSummaryChicklet", &MLDisplay::_defaultSummaryChicklet);
    method("clear", &MLDisplay::clear);
}

bool MLDisplay::Filter::matches(const ValueMap &token) const {
    // A filter without pairs matches every token, so none after it would get a turn.
    return std::ranges::all_of(_pairs, [&](const Pair &pair) {
        return token.has(pair._key) && convert::toText(token[pair._key]) == pair._value;
    });
}

Ref<Template> MLDisplay::ChickletTemplateDefault() const {
    return _chickletTemplate ? _chickletTemplate : Template::load("ui/rewardCell");
}

void MLDisplay::show(const MarrowenML::ML &payout, bool clearChildren) {
    if (clearChildren)
        clear();
    if (payout)
        add(withGenericPowerups(payout));
    if (_emptyState)
        _emptyState->setActive(object().childCount() == 0);
}

MarrowenML::ML MLDisplay::withGenericPowerups(const MarrowenML::ML &payout) {
    // With no player yet, or the setting at 0 or below, the flag stays unset, so a later `show`
    // can still convert.
    if (_genericSetUp || !Game::Me() || Helpers::settingInt("use_generic_powerups") <= 0)
        return payout;
    _genericSetUp = true;
    return _finalML = Game::Me()->convertPowerupsToGeneric(Helpers::GetMML(Value::of(payout)));
}

void MLDisplay::add(const MarrowenML::ML &payout) {
    // Anything but a leaf counts as a group and is entered, however deep, so the cells follow the
    // order of the leaves.
    const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(payout);
    if (!leaf) {
        for (const MarrowenML::ML &token : payout->tokens())
            add(token);
        return;
    }
    // A token without the entry "display" is shown; only a value that reads as 0 hides it.
    const Value *display = leaf->data().find("display");
    if (leaf->data()["type"].text() == "cell" && !(display && reading::wholeNumber(*display) == 0))
        addCell(leaf);
}

void MLDisplay::addCell(const std::shared_ptr<MarrowenMLLeaf> &leaf) {
    const auto filter = std::ranges::find_if(_filters, [&](const Filter &one) { return one.matches(leaf->data()); });
    const Cell cell = (filter != _filters.end() ? filter->_templateOverride : ChickletTemplateDefault())->make();
    // Must come before `setToken`, which gets the same leaf. The entry is removed from the leaf
    // itself, so other holders of it lose the sprite too. A token without a row key keeps its
    // sprite.
    if (_disableSpriteOverrides && leaf->data().has("sprite") && !convert::toText(leaf->data()["rowKey"]).empty())
        leaf->removeData("sprite");
    if (const auto chicklet = cell->component<IMLDisplayChicklet>())
        guarded([&] { chicklet->setToken(leaf); });
    else
        log::error("the cell \"" + std::string(cell->name()) + "\" of an MLDisplay has no IMLDisplayChicklet");
    // A cell without the component is placed and listed all the same, so `clear` removes it with
    // the others.
    cell->setParent(&object(), false);
    _chicklets.push_back(cell);
}

void MLDisplay::clear() {
    _genericSetUp = false;
    // The list is emptied before the first cell goes, so anything set off by a `destroy` already
    // finds it empty. A cell may have been destroyed elsewhere, hence the check.
    for (const Cell &cell : std::exchange(_chicklets, {}))
        if (cell)
            cell->destroy();
}

void MLDisplay::fitGrid() {
    const auto grid = object().component<GridGroup>();
    const int count = int(object().childCount());
    if (!grid || count == 0)
        return;
    // `cell` includes one gap, and a row has one gap fewer than cells: two cells of 100 with a gap
    // of 10 need 2 * 110 - 10 = 210.
    const glm::vec2 room = object().parent()->transform().rect().size(), gap = grid->spacing(),
                    cell = grid->cellSize() + gap;
    const float largest = object().transform().localScale().x;
    float best = 0;
    // Tries every number of rows. Five cells of 100 without gaps in a room of 300 by 200 fit at
    // 0.6 in one row, at 1 in two rows of three columns, and at 0.67 in three, so two rows win.
    for (int rows = 1; rows <= count; ++rows) {
        // Rounds up, so that the last row may be partly filled: 7 cells in 3 rows take 3 columns.
        const int columns = (count + rows - 1) / rows;
        const glm::vec2 needed = cell * glm::vec2(columns, rows) - gap;
        const float size = std::min({largest, room.x / needed.x, room.y / needed.y});
        // On a tie the earlier try stays, which is the one with fewer rows.
        if (size > best) {
            best = size;
            grid->setConstraintCount(columns);
        }
    }
    object().transform().setScale(best);
}

void MLDisplay::aToB(Callback callback, float duration, float /*increment*/, bool disableOrigin) {
    // Collected before any flight starts, because the last one must be known to receive the
    // callback.
    std::vector<Ref<IMLDisplayChicklet>> waiting;
    for (const Cell &cell : _chicklets)
        if (const auto chicklet = cell ? cell->component<IMLDisplayChicklet>() : nullptr;
            chicklet && !chicklet->atobed())
            waiting.push_back(chicklet);
    // Put off by a frame, so that the callback doesn't run inside this call.
    if (waiting.empty() && callback)
        nextFrame(callback);
    // Goes by reference, since the last chicklet is recognised by its address in the list; a copy
    // would never match.
    for (const auto &chicklet : waiting)
        chicklet->atob(&chicklet == &waiting.back() ? callback : nullptr, nullptr, false, "", duration, disableOrigin,
                       10, true);
}
