/*
 * Queues the roll calls of one place by priority and tries them one after another. Each attempt
 * gets doNext as its way on, so the chain runs by callbacks until the queue is empty. With PopOne
 * the first that shows ends the round; with other behaviors the rest follow it. An instance must
 * be held by a shared_ptr, since the callbacks keep it alive.
 */
#include "events/rollcalls/RollCallLocationBase.h"

#include "data/tables/TypeSelect.h"

#include <algorithm>

using namespace engine;

RollCallLocationBase::RollCallLocationBase(int locationId, std::function<void()> onComplete,
                                           const RollCall::Object &rollCallObject)
    : _locationId(locationId),
      _onComplete(std::move(onComplete)),
      _rollCallObject(rollCallObject),
      _typeRow(TypeSelect::Select("roll_call_locations", locationId)) {}

void RollCallLocationBase::fire(const Filter &typeIdFilter) {
    _rollCalls.clear();
    if (_typeRow && _typeRow->getInt("active") == 1)
        fillRollCallQueue(typeIdFilter);
    // Highest first, and equal ones keep the table's order: 5, 9, 5 becomes 9, then the first 5,
    // then the second.
    std::ranges::stable_sort(_rollCalls, std::greater(), &RollCall::priority);
    doNext();
}

void RollCallLocationBase::fillRollCallQueue(const Filter &typeIdFilter) {
    const auto table = TypeSelect::Select("roll_calls");
    if (!table)
        return;
    for (const auto &row : *table) {
        const auto places = row->getJsonList("active_locations");
        // No filter lets every row through, while an empty list lets none.
        const bool isWanted = !typeIdFilter || std::ranges::count(*typeIdFilter, std::to_string(row->id())) > 0;
        if (isWanted && std::ranges::count(places.list(), _locationId, reading::integer) > 0)
            _rollCalls.push_back(std::make_shared<RollCall>(row));
    }
}

void RollCallLocationBase::doNext() {
    // Must come before _typeRow is used: an unknown place has no row, but then its queue is empty
    // too.
    if (_rollCalls.empty())
        return finish();
    const auto rollCall = _rollCalls.front();
    _rollCalls.pop_front();
    const auto next = [self = shared_from_this()] { self->doNext(); };
    if (_typeRow->getEnum<LocationBehaviors>("behavior") != LocationBehaviors::PopOne)
        return rollCall->rollCallAttempt(_rollCallObject, next, next);

    // Disposing of the one before also silences its callbacks, so it can't move the queue on
    // again.
    if (const auto before = std::exchange(_cachedRollCall, rollCall))
        before->dispose();
    rollCall->activateListeners();
    // A change in availability starts the whole round afresh, with a newly filled queue.
    _availability = rollCall->onAvalabilityUpdated.add(nobody, [this] { fire(); });
    rollCall->rollCallAttempt(_rollCallObject, next, [self = shared_from_this()] { self->finish(); });
}

void RollCallLocationBase::finish() {
    if (const auto last = std::exchange(_cachedRollCall, nullptr))
        last->dispose();
    if (_onComplete)
        _onComplete();
}
