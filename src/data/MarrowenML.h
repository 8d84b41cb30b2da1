#pragma once

#include "engine/base/Event.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <string_view>
#include <vector>

class MarrowenMLNode;
class MarrowenObject;

// An expression over a player's rows: a price, a reward, a condition or a counter, as the game's tables write them.
// Evaluating one never sends a command. Whoever switches its events on disposes it when done.
class MarrowenML : public std::enable_shared_from_this<MarrowenML> {
public:
    enum class Rounding { None, Near, Floor, Ceil };
    using ML = std::shared_ptr<MarrowenML>;
    using Node = std::shared_ptr<MarrowenMLNode>;
    using Who = std::shared_ptr<MarrowenObject>;

    virtual ~MarrowenML();

    // From a table's cell: a whole number, a list of tokens or the text of one. Without a player it speaks of the
    // preferred one.
    static Node Make(const engine::Value &cell, int funcLevel = 1, const Who &who = nullptr,
                     const engine::ValueList &vars = {});
    static bool HasMarrowenMLContent(std::string_view text);

    virtual bool canAfford() = 0;
    virtual double progress() = 0;
    virtual double target() = 0;
    virtual double relativeOffset() = 0;
    virtual void charge() = 0;
    virtual void pay() = 0;

    virtual void merge(const ML &with) = 0;
    virtual bool isSimilarTo(const ML &token) = 0;
    virtual engine::Value asArray() = 0;
    virtual void multiplyBy(float factor) = 0;
    virtual void setRounding(Rounding rounding) = 0;
    virtual std::vector<ML> tokens() { return {}; }

    virtual Who who() = 0;
    virtual int funcLevel() = 0;
    virtual engine::ValueList vars() = 0;
    virtual float eventFrequency() = 0;
    virtual void setEventFrequency(float seconds) = 0;

    // Reports progress from now on, at most once in that many seconds.
    void activateEvents(float eventFrequency);
    virtual void addEventListeners() {}
    virtual void removeEventListeners() {}
    virtual void dispose();
    engine::Event<ML> onProgress;
    std::function<void()> onTargetChanged;

    float progressPercent(); // 0 to 1
    double progressHuman();
    double targetHuman();
    float progressPercentHuman();
    void setDisplayFlags(int set);
    // Whether granting the other would make this affordable.
    bool wouldBeResolvedBy(const ML &other);

protected:
    bool _events = false;
    bool _eventsTemporarilyOff = false;
    bool _disposed = false;
};
