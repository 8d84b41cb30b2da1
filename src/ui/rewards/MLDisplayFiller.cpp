/*
 * Deals the tokens of one expression out to trays, then shows each tray its share. A filling first
 * rebuilds the priority groups and empties the payouts; then trayFor picks a tray, once for the
 * whole payout in First mode, or once per token. The group and turn indexes last between those
 * picks, so a group found full is not tried again until the next filling.
 */
#include "ui/rewards/MLDisplayFiller.h"

#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(MLDisplayFiller::FillTray, Registered) {
    field("_maxTokens", &FillTray::_maxTokens);
    field("_preferredTokens", &FillTray::_preferredTokens);
    field("_priority", &FillTray::_priority);
    field("display", &FillTray::display);
}

REGISTER(MLDisplayFiller, MLDisplayBase) {
    field("_fillMode", &MLDisplayFiller::_fillMode);
    field("_trays", &MLDisplayFiller::_trays);
}

void MLDisplayFiller::fillDisplay(const MarrowenML::ML &ml) {
    // Without trays there would be no priority group for trayFor to index.
    if (_trays.empty())
        return;
    startAfresh();
    const MarrowenML::ML payout = Helpers::MMlHuman(ml);
    if (_fillMode == FillMode::First) {
        const FillTray &chosen = trayFor(int(payout->tokens().size()));
        chosen._payout->merge(payout);
        for (const FillTray &tray : _trays)
            if (tray.display)
                tray.display->object().setActive(&tray == &chosen);
    } else {
        for (const MarrowenML::ML &token : payout->tokens())
            trayFor(1)._payout->merge(token);
    }
    for (const FillTray &tray : _trays)
        if (tray.display)
            tray.display->show(tray._payout, true);
}

void MLDisplayFiller::startAfresh() {
    _priorityGroups.clear();
    _listPriorities.clear();
    _currentPriorityIndex = _priorityGroupIndex = 0;
    for (FillTray &tray : _trays) {
        tray._payout = MarrowenML::Make("[]");
        // The groups point into _trays, so that vector must not be resized while a filling uses
        // them.
        _priorityGroups[tray._priority].push_back(&tray);
    }
    // The map runs upwards and each priority goes in at the front: 1, 2, 5 becomes 5, 2, 1.
    for (const auto &[priority, group] : _priorityGroups)
        _listPriorities.insert(_listPriorities.begin(), priority);
}

// When none has room, the very last takes it.
MLDisplayFiller::FillTray &MLDisplayFiller::trayFor(int tokens) {
    for (;; ++_currentPriorityIndex, _priorityGroupIndex = 0) {
        const Group &group = _priorityGroups[_listPriorities[_currentPriorityIndex]];
        if (_fillMode == FillMode::First) {
            for (FillTray *tray : group)
                if (tray->hasRoomFor(tokens))
                    return *tray;
        } else if (FillTray *tray = nextInTurn(group)) {
            return *tray;
        }
        // The limit does not hold here: a lone tray with _maxTokens 1 still takes a second token.
        if (_currentPriorityIndex + 1 == _listPriorities.size())
            return *group.back();
    }
}

MLDisplayFiller::FillTray *MLDisplayFiller::nextInTurn(const Group &group) {
    const auto isEager = [](const FillTray *tray) { return tray->hasRoomFor(1) && !tray->isAtPreferred(); };
    // Once all have their preferred number, only the room counts. With the default of -1 this is
    // never so, and each tray with room stays eager.
    const bool allAtPreferred = std::ranges::all_of(group, &FillTray::isAtPreferred);
    const auto start = group.begin() + std::ptrdiff_t(_priorityGroupIndex);
    const auto chosen = std::find_if(
        start, group.end(), [&](const FillTray *tray) { return allAtPreferred ? tray->hasRoomFor(1) : isEager(tray); });
    if (chosen == group.end())
        return nullptr;
    const auto later = std::find_if(start + 1, group.end(), isEager);
    const auto earlier = std::find_if(group.begin(), start, isEager);
    // Two unlimited trays alternate: from 0 the next is 1, and from 1 the search wraps round to 0.
    const auto next = later != group.end() ? later : earlier != start ? earlier : group.begin();
    _priorityGroupIndex = std::size_t(next - group.begin());
    return *chosen;
}
