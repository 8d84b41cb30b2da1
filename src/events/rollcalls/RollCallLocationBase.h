#pragma once

#include "events/rollcalls/RollCall.h"

#include <deque>
#include <optional>

enum class LocationBehaviors { PopOne, PopAll, None }; // the last is like PopAll

// A place in the screens where pop-ups are offered, a row of "roll_call_locations". It tries the place's roll calls,
// the highest priority first, and shows the first that is due or all of them. It keeps itself alive until it completes:
//
//     std::make_shared<RollCallLocationBase>(afterGame, goOn, &object())->fire();
class RollCallLocationBase : public std::enable_shared_from_this<RollCallLocationBase> {
public:
    using Filter = std::optional<std::vector<std::string>>; // ids of roll calls; without a list, all

    RollCallLocationBase(int locationId, std::function<void()> onComplete, const RollCall::Object &rollCallObject);
    virtual ~RollCallLocationBase() = default;

    const RollCall::Object &rollCallObject() const { return _rollCallObject; }
    void fire(const Filter &typeIdFilter = {});

protected:
    virtual void fillRollCallQueue(const Filter &typeIdFilter);

    std::deque<std::shared_ptr<RollCall>> _rollCalls;

private:
    void doNext();
    void finish();

    int _locationId;
    std::function<void()> _onComplete;
    RollCall::Object _rollCallObject;
    std::shared_ptr<TypeRow> _typeRow;
    std::shared_ptr<RollCall> _cachedRollCall; // the last one tried, where only one shows
    engine::Subscription _availability;
};
