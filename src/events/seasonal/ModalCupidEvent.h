#pragma once

#include "contract/SeasonStages.h"
#include "events/schedule/EventSync.h"
#include "events/seasonal/SeasonProgress.h"
#include "ui/modals/MonoModal.h"

class ChickletCupidTab;
class ChickletMissionsCheckpoint;
class ChickletMissionsCupid;
class MonoTray;
class SharedAnimatedCupid;
class SharedConfetti;

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

// The rescue: the player frees Cupid in three stages of five missions. It shows the present stage with its reward, and
// after the last one the finished page. The stages' texts stand in the table "event_text".
class ModalCupidEvent : public MonoModal {
    REGISTERED;

public:
    // Null while no rescue runs.
    static engine::Ref<ModalCupidEvent> Make();

    void tapClaimReward();
    void tapHelp();
    void tapPlay();
    void close() override;
    void afterAnimation(); // Cupid has changed his look

private:
    struct StateMissions : MonoState {};
    struct StateDone;
    // Those of `_rewardState`.
    struct StateUnlock : MonoState {};
    struct StateClaim : MonoState {};

    void make(const EventSync::EventRef &event);
    SeasonProgress progress() const { return SeasonProgress(_cupidEvent->subType()); }
    void setupStage();
    void setupCupid();
    void setupText();
    void setupRewardsTray();
    void setupMissionsAndCheckpoints();
    void setupTabs();
    void detectRewardState();
    void progressBarFill();
    void refreshMissionStates();
    void updateCheckpoints();
    void updateTabs();
    void removeListeners() { _claims.clear(); }

    void afterSmallClaim(const std::shared_ptr<MarrowenML> &payout);
    void afterBigClaim(const ServerRequest &request);
    void afterItemsReceived();
    void sendDone(std::function<void()> answered = nullptr);

    engine::Ref<MonoTray> _missionsTray;
    engine::Ref<MonoTray> _checkpointsTray;
    engine::Ref<MonoTray> _tabsTray;
    engine::Ref<engine::Image> _progressBar;
    Object _cupidSpawn;
    Object _cupidSpawnDone;
    Object _confettiSpawn;
    engine::Ref<engine::Button> _claimButton;
    engine::Ref<engine::Button> _helpButton;
    engine::Ref<engine::Image> _doneImage;
    engine::Ref<engine::Text> _titleText; // both of the finished page
    engine::Ref<engine::Text> _subText;
    engine::Ref<MonoStateMachine> _rewardState;

    std::vector<engine::Ref<ChickletMissionsCupid>> _missionChicklets;
    std::vector<engine::Ref<ChickletMissionsCheckpoint>> _checkpointChicklets;
    std::vector<engine::Ref<ChickletCupidTab>> _tabChicklets;
    std::vector<engine::Subscription> _claims;
    engine::Ref<SharedAnimatedCupid> _animatedCupid;
    engine::Ref<SharedConfetti> _sharedConfetti;
    EventSync::EventRef _cupidEvent;
    TieInDataSource _tieInData;
    int _iteration = 0; // stages claimed
    int _missionGroupId = 2;
    int _numberOfMissions = SeasonStages::missions;
    int _numberOfStages = SeasonStages::count;
    bool _doneSent = false;
};
