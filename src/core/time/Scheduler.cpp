/*
 * Fetches the schedule, keeps its items in one map by id and moves each through its states.
 * `UpdateSchedule` stores the new items, links parents and only then begins the new ones, so an
 * item that starts finds its relatives in place. From there a waiting state measures the seconds
 * left, sets a timer for them and measures again when it completes. The events are raised from
 * these states, just before the move to the next one.
 */
#include "core/time/Scheduler.h"

#include "core/config/Settings.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/commands/catalogue/SessionCommands.h"

#include <map>

using namespace engine;

using Item = Scheduler::Item;

namespace {

struct State {
    std::map<int, Item> items;
    bool bootstrapped = false;
    bool initialized = false;
    Event<Item> onBecameActive;
    Event<Item> onBecameEnded;
    Event<> onInitialized;
};
Static<State> state;

} // namespace

// --- An item ---

// Waits until the game's clock has reached a moment. The timer counts play, and the clock may be set meanwhile: it
// looks again before it goes on.
struct Scheduler::ScheduledItem::Waiting : ParentState<ScheduledItem> {
    // Also runs again as the timer's completion. If the clock was put back by 3 seconds during a
    // wait of 10, the second look finds 3 left and waits once more.
    void enter() override {
        const int seconds = secondsLeft();
        if (seconds == 0)
            return goOn();
        // The state is the owner, so the timer ends with it. One repeat is enough, since each
        // further wait makes a new timer.
        TickingTimer::Make(shared_from_this(), float(seconds), nullptr, 1, [this] { enter(); });
    }

protected:
    virtual int secondsLeft() const = 0;
    virtual void goOn() = 0;
};

struct Scheduler::ScheduledItem::StateEnded final : State {};

struct Scheduler::ScheduledItem::StateActive final : Waiting {
    int secondsLeft() const override { return _m->timeLeft(); }
    // Handlers still find the item in `StateActive`. The `::` is needed because `state` alone
    // would mean the machine's own method.
    void goOn() override {
        ::state->onBecameEnded.raise(_m->shared_from_this());
        toState<StateEnded>();
    }
};

struct Scheduler::ScheduledItem::StatePending final : Waiting {
    int secondsLeft() const override { return _m->timeUntilStart(); }
    // An item whose end has passed as well still goes through `StateActive`, which then ends it at
    // once, so both events come in order.
    void goOn() override {
        ::state->onBecameActive.raise(_m->shared_from_this());
        toState<StateActive>();
    }
};

int Scheduler::ScheduledItem::number(std::string_view key) const {
    return reading::integer(_data[key]);
}

std::shared_ptr<TypeRow> Scheduler::ScheduledItem::thread() const {
    return TypeSelect::Select("scheduler_threads", threadTypeId());
}
std::shared_ptr<TypeRow> Scheduler::ScheduledItem::trigger() const {
    return TypeSelect::Select("scheduler_triggers", triggerTypeId());
}
std::string Scheduler::ScheduledItem::category() const {
    return convert::toText(_data["category"]);
}
// Empty text counts as an empty map, while JSON of another kind, such as a list, gives none.
Value Scheduler::ScheduledItem::rawData() const {
    const std::string text = convert::toText(_data["data"]);
    const Value read = json::decode(text.empty() ? "{}" : text);
    return read.isMap() ? read : Value();
}

bool Scheduler::ScheduledItem::started() const {
    return ServerTime::Now() >= startTime();
}
// The second of the end still belongs to the item: with 100 and 200 it is active from 100 through
// 200.
bool Scheduler::ScheduledItem::ended() const {
    return endTime() < ServerTime::Now();
}
// 0 also before the start, so it doesn't tell a pending item from an ended one.
int Scheduler::ScheduledItem::timeLeft() const {
    return active() ? endTime() - ServerTime::Now() : 0;
}
int Scheduler::ScheduledItem::timeUntilStart() const {
    return started() ? 0 : startTime() - ServerTime::Now();
}

// Chooses the first state without raising `onBecameActive`: an item that is already running when
// it arrives, or already over, isn't announced as having started.
void Scheduler::ScheduledItem::begin() {
    if (active())
        toState<StateActive>();
    else if (started())
        toState<StateEnded>();
    else
        toState<StatePending>();
}

// Tried for every item after each fetch, as a parent may arrive later than its child. The check
// for an existing parent keeps a child from being listed twice. The parent holds the child, the
// child only a weak reference back.
void Scheduler::ScheduledItem::findParent() {
    const auto found = ::state->items.find(number("parent"));
    if (parent() || found == ::state->items.end() || found->first <= 0 || found->second.get() == this)
        return;
    setParent(found->second);
    found->second->setChild(shared_from_this());
}

// --- The schedule ---

void Scheduler::Bootstrap(std::function<void()> callback) {
    constexpr int threeDays = 3 * 86400;
    // Set before the request goes out, so a second call during the first fetch calls back at once,
    // perhaps with no schedule yet.
    if (std::exchange(state->bootstrapped, true))
        return callback();
    UpdateSchedule(Helpers::settingInt("bootstrap_scheduler_hindsight", threeDays),
                   Helpers::settingInt("bootstrap_scheduler_foresight", threeDays), std::move(callback));
}

void Scheduler::UpdateSchedule(int hindsight, int foresight, std::function<void()> callback) {
    ServerBase::SchedulerSync(hindsight, foresight, [callback](const ServerRequest::Ref &request) {
        const Value schedule = request->parsed()["schedule"];
        if (request->succeeded() && !schedule.isNone()) {
            std::vector<Item> added;
            for (const Value &entry : schedule.list()) {
                const auto item = std::make_shared<ScheduledItem>(entry.map());
                if (entry["id"].isNone() || !state->items.emplace(item->id(), item).second)
                    continue; // the first version of an item stays
                added.push_back(item);
            }
            for (const auto &[id, item] : state->items)
                item->findParent();
            // Only the new ones: beginning the others again would put them through their states
            // anew.
            for (const Item &item : added)
                item->begin();
            if (!std::exchange(state->initialized, true))
                state->onInitialized.raise();
        }
        callback();
    });
}

// A copy in order of id, which later updates don't change.
std::vector<Item> Scheduler::ScheduledItems() {
    std::vector<Item> items;
    for (const auto &[id, item] : state->items)
        items.push_back(item);
    return items;
}

bool Scheduler::Initialized() {
    return state->initialized;
}
Event<Item> &Scheduler::OnBecameActive() {
    return state->onBecameActive;
}
Event<Item> &Scheduler::OnBecameEnded() {
    return state->onBecameEnded;
}
Event<> &Scheduler::OnInitialized() {
    return state->onInitialized;
}
