#pragma once

#include "progression/achievements/AchievementClaimer.h"

class MarrowenML;
class MarrowenRow;
class ServerRequest;

// Watches one open achievement for its claimer. A claim that is queued or under way keeps it alive to its end.
class AchievementClaimer::AchievementPender final : public engine::Expiring,
                                                    public std::enable_shared_from_this<AchievementPender> {
public:
    using OnClaimed = std::function<void(AchievementPender &)>;

    AchievementPender(AchievementClaimer &claimer, const TypeRow &achievement, OnClaimed onClaimed);

    bool expired() const override { return !_claimer; }
    void start();
    void dispose();

private:
    using Turn = void (AchievementPender::*)();

    int id() const;
    void onProgress();
    void onUpdate();

    void claim() { queue(&AchievementPender::doClaim); }
    void queue(Turn turn);
    void doClaim();
    void sendRequest();
    void afterClaim(const ServerRequest &request);
    void announce();
    void toast();
    void afterClaimAnimation();

    engine::Ref<AchievementClaimer> _claimer;
    OnClaimed _onClaimed;
    std::shared_ptr<MarrowenRow> _row;
    std::shared_ptr<MarrowenML> _ml;
    engine::Subscription _rowUpdates;
    bool _affordable = false; // the goal is met, and counted
    bool _claiming = false;   // it waits for its turn, or has it
};
