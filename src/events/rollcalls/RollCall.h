#pragma once

#include "engine/base/Event.h"
#include "engine/object/SceneObject.h"
#include "engine/value/ValueMap.h"

#include <map>

class TypeRow;

enum class RollCallTypes { Make, Prefab, PrefabKey };

// A pop-up that a row of "roll_calls" describes: when it may show, how often, and what. `RollCallLocationBase` tries
// those of one place in turn. Where a row has any limit, the server has the last word.
class RollCall : public std::enable_shared_from_this<RollCall> {
public:
    using Action = std::function<void()>;
    using Object = engine::Ref<engine::SceneObject>;
    // Opens a dialog, and runs `done` when the player is through with it. Gives back its object, if it has one.
    using Kind = std::function<Object(const engine::ValueMap &data, Action done, const Object &location)>;

    // What the "class" of a roll call may name. A table reaches no other code.
    static std::map<std::string, Kind> &Kinds();

    explicit RollCall(std::shared_ptr<TypeRow> row);
    virtual ~RollCall() = default;

    int priority() const;
    virtual void activateListeners() {}
    virtual std::string getKey() const;
    virtual bool isAvailable() const;
    virtual void dispose(); // destroys what it has shown

    // Runs one of the two, once: the first when it doesn't show, the second when what it showed is done or gone.
    void rollCallAttempt(const Object &rollCallObject, Action callback, Action callCallback);

    engine::Event<> onAvalabilityUpdated; // for a subclass to raise

private:
    bool isHeldBack() const;
    bool hasLimits() const;
    void call();
    bool show();
    void watch(const Object &shown);
    void end(Action &with);

    std::shared_ptr<TypeRow> _row;
    engine::ValueMap _callData;
    Object _locationObject;
    Object _shownObject;
    Action _continueCallback;
    Action _callCallback;
};
