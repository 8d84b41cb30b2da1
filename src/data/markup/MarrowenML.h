#pragma once

#include "data/tables/ListOrNone.h"
#include "engine/base/Event.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <string_view>
#include <vector>

class MarrowenMLNode;
class MarrowenObject;

// An expression over a player's rows: a price, a reward, a condition or a counter, as the game's tables write them.
// Evaluating one never sends a command. Whoever switches its events on keeps it, and disposes it when done.
class MarrowenML : public std::enable_shared_from_this<MarrowenML> {
public:
    enum class Rounding { None, Near, Floor, Ceil }; // Near takes halves to the even neighbour
    using ML = std::shared_ptr<MarrowenML>;
    using Node = std::shared_ptr<MarrowenMLNode>;
    using Who = std::shared_ptr<MarrowenObject>;

    virtual ~MarrowenML() = default;

    // From a table's cell: a whole number, or a list of tokens as JSON. Without a player it is about the preferred one.
    // For a cell that holds a list in place of its text, level, player and variables are ignored.
    static Node Make(const engine::Value &cell, int funcLevel = 1, const Who &who = nullptr,
                     const engine::ValueList &vars = {});
    // From a list of tokens, with that level, player and variables. An empty or missing list is always affordable.
    static Node Make(const engine::ValueList &tokens, int funcLevel = 1, const Who &who = nullptr,
                     const engine::ValueList &vars = {});
    static Node Make(const ListOrNone &tokens, int funcLevel = 1, const Who &who = nullptr,
                     const engine::ValueList &vars = {}) {
        return Make(tokens.list(), funcLevel, who, vars);
    }
    // Whether there is anything to show or to ask for.
    static bool HasMarrowenMLContent(std::string_view marrowenML);

    virtual bool canAfford() = 0;
    virtual double progress() = 0;
    virtual double target() = 0;
    virtual double relativeOffset() = 0; // where counting began, for those who show progress
    virtual void charge() = 0;
    virtual void pay() = 0;

    // Takes another expression's tokens over. Equal kinds of things add up.
    virtual void merge(const ML &with) = 0;
    virtual bool isSimilarTo(const ML &token) = 0;
    // Plain data, from which the same expression can be made.
    virtual engine::Value asArray() = 0;
    virtual void multiplyBy(float factor) = 0; // replaces the factor before
    virtual void setRounding(Rounding rounding) = 0;
    // Those that count: whose requirement is met.
    virtual std::vector<ML> tokens() { return {}; }
    // Whether it counts in the expression that it stands in.
    virtual bool isActive() { return true; }

    virtual Who who() = 0;
    virtual int funcLevel() = 0;
    virtual engine::ValueList vars() = 0;
    virtual float eventFrequency() = 0; // seconds between reports
    virtual void setEventFrequency(float seconds) = 0;

    // Reports progress from now on, at most once in that many seconds. Counts once.
    void activateEvents(float eventFrequency);
    virtual void addEventListeners() {}
    virtual void removeEventListeners() {}
    virtual void dispose();
    engine::Event<ML> onProgress;
    std::function<void()> onTargetChanged;

    float progressPercent(); // 0 to 1
    double progressHuman();
    double targetHuman();
    float progressPercentHuman(); // may lie beyond 0 to 1
    // Shows the hidden tokens, or gives them another mark.
    void setDisplayFlags(int set);
    // Whether granting the other would make this affordable.
    bool wouldBeResolvedBy(const ML &other);

protected:
    bool _events = false;
    bool _eventsTemporarilyOff = false;
    bool _disposed = false;
};
