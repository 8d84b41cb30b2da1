#pragma once

#include "core/states/Hook.h"
#include "engine/object/Component.h"

#include <map>
#include <queue>

// The pop-ups of a visit to the lobby, one at a time and in a fixed order; MainQueueSteps.cpp has the steps. It stands
// on the lobby's context and ends with it. Whoever has something of their own to show waits for its end:
//
//     Game::Context<MainQueue>()->whenCompleted(this, [this] { showBubbles(); });
class MainQueue : public engine::Component {
    REGISTERED;

public:
    // ReferralQuick is never run.
    enum class Step {
        MobileBonus,
        BonusCodeClaim,
        DailyLoginBonus,
        FacebookGits,
        Ratings,
        ReferralQuick,
        PreviousResults,
        PlayerLevelUp,
        DailySale,
        CollectionScrap,
        RestoreSalePackage,
        SpecialEvent
    };

    // Runs before the step's turn. A halt skips the step.
    Hook &getHook(Step step) { return _hooks[step]; }
    bool completed() const { return _completed; }
    // At once if the queue has completed.
    void whenCompleted(engine::Owner owner, std::function<void()> callback);

    engine::Event<> onQueueStart;
    engine::Event<Step> onQueueAfterStep; // not for a step that was skipped, nor for one that restored a purchase
    engine::Event<> onQueueComplete;      // never when the lobby is left before

    void started() override;

    // Pop-ups wait while the player is on a page or in a dialog. Each step begins like this, and shows what it had to
    // ask the server for like this.
    using GoOn = std::function<void()>;
    void whenLobbyIsInFront(GoOn show);

private:
    struct StepDefinition {
        Step step;
        void (MainQueue::*action)(const GoOn &);
    };

    void doNext();
    void runStep();

    // Each calls `goOn` exactly once: at once with nothing to show, else when its dialog has gone.
    void claimBonusCode(const GoOn &goOn);
    void claimMobileBonus(const GoOn &goOn);
    void offerLoginRewards(const GoOn &goOn);
    void offerGifts(const GoOn &goOn);
    void askForRating(const GoOn &goOn);
    void scrapCollection(const GoOn &goOn);
    void showPreviousResults(const GoOn &goOn);
    void showNewestResult(const GoOn &goOn);
    void levelUp(const GoOn &goOn);
    void restoreSalePackage(const GoOn &goOn);
    void showDailySale(const GoOn &goOn);
    void promoteSpecialEvent(const GoOn &goOn);

    std::queue<StepDefinition> _queue;
    StepDefinition _next{};
    std::map<Step, Hook> _hooks;
    bool _completed = false;
    int _LastFacebookGiftCheck = 0; // by the server's clock
};
