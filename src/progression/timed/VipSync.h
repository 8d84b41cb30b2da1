#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Waiting.h"

#include <optional>

class MarrowenRow;
class TypeRow;

// Keeps the player's VIP level in step with the VIP points: when they reach a higher row of the table "vips", it has
// the game server raise the level, and plays what its template names for that. On the lobby's context.
class VipSync : public engine::Component {
    REGISTERED;

public:
    // A component on the root of `_onLevelUpTemplate`. It calls back when the player has seen the new level.
    class IVipLevelUpTemplate {
    public:
        virtual ~IVipLevelUpTemplate() = default;
        virtual engine::Ref<engine::Object> make(int levelId, std::function<void()> callback) = 0;
    };
    // A call such as "#banner.show($)" gets a map of the "level" and the callback "done", and is waited for.
    using OnVipSyncLevelUp = engine::BoundEvent<engine::Value>;

    void started() override;

    // As a step of a queue of pop-ups: calls back once the level is up to date and shown, or the server has refused.
    void mainQueue(std::function<void()> callback);
    void checkForLevel();

    int points() const;
    int targetLevel() const; // -9999 when the points reach no level
    int levelId() const;
    std::shared_ptr<TypeRow> level() const;
    bool canLevelUp() const { return levelId() < targetLevel(); }
    bool isActive() const; // whether the player is a VIP now
    int timeLeft() const;
    // Of a row of "vip_perks", at the player's level; nothing while the perk doesn't work.
    std::optional<double> getPerkImpact(int perkId) const;

private:
    std::shared_ptr<MarrowenRow> pointsRow() const;
    void pointsUpdated();
    void mainQueue2();
    void afterLevelUp(int levelBefore);
    void present();
    std::function<void()> beginThread();
    void endThread();
    void goOn();

    int _vipCurrencyId = 0; // 0: the one that the setting "vip_currency" names, as on the server
    bool _isPartOfMainQueue = false;
    bool _listenForVipLevelUp = true;
    engine::Ref<engine::SceneObject> _onLevelUpTemplate;
    OnVipSyncLevelUp _onLevelUpAction;

    bool _busy = false; // from the command to the end of its presentations
    bool _doneMainQueue = false;
    int _threads = 0; // presentations that haven't ended
    std::shared_ptr<MarrowenRow> _listenerRow;
    bool _mainQueueRunning = false;
    std::function<void()> _mainQueueCallback;
    engine::Delay _retry; // after a refusal
};
