#pragma once

#include "core/states/StateMachine.h"
#include "engine/value/ValueMap.h"

#include <functional>
#include <vector>

class TypeRow;

// The game server's schedule around the present: fetched once, then every item goes from pending to active to ended by
// the game's clock.
class Scheduler {
public:
    class ScheduledItem;
    using Item = std::shared_ptr<ScheduledItem>;

    // Once a process; a second call only calls back.
    static void Bootstrap(std::function<void()> callback);
    // Adds what the server has planned from so many seconds ago until so many seconds from now. Calls back in any case.
    static void UpdateSchedule(int hindsight, int foresight, std::function<void()> callback);

    static std::vector<Item> ScheduledItems();
    static bool Initialized(); // a schedule has come

    static engine::Event<Item> &OnBecameActive();
    static engine::Event<Item> &OnBecameEnded();
    static engine::Event<> &OnInitialized();
};

// One thing with a beginning and an end. It lives as long as the process.
class Scheduler::ScheduledItem : public StateMachine, public std::enable_shared_from_this<ScheduledItem> {
public:
    explicit ScheduledItem(engine::ValueMap data) : _data(std::move(data)) {}

    int id() const { return number("id"); }
    int startTime() const { return number("start_time"); }
    int endTime() const { return number("end_time"); }
    int threadTypeId() const { return number("thread"); }
    std::shared_ptr<TypeRow> thread() const;
    int triggerTypeId() const { return number("trigger"); }
    std::shared_ptr<TypeRow> trigger() const;
    int typeId() const { return number("type_id"); }
    std::string category() const;
    const engine::ValueMap &data() const { return _data; }
    engine::Value rawData() const; // a map or none

    bool started() const;
    bool ended() const;
    bool active() const { return started() && !ended(); }
    int timeLeft() const;
    int timeUntilStart() const;

    Item parent() const { return _parent.lock(); }
    const std::vector<Item> &children() const { return _children; }
    void setParent(const Item &item) { _parent = item; }
    void setChild(Item item) { _children.push_back(std::move(item)); }

private:
    friend class Scheduler;
    struct Waiting;
    struct StatePending;
    struct StateActive;
    struct StateEnded;

    int number(std::string_view key) const;
    void begin();
    void findParent();

    engine::ValueMap _data;
    std::weak_ptr<ScheduledItem> _parent;
    std::vector<Item> _children;
};
