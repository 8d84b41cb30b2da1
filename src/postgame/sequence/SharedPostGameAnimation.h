#pragma once

#include "data/player/CollectionItem.h"
#include "events/schedule/EventSync.h"
#include "postgame/sequence/PostGameSteps.h"

class PlayState;
class SharedOneUpText;

// What follows a game, up to the player's choice between the next one and the lobby. After a win it runs the steps
// below, in their order; a loss is left to `SharedPostGameLossPoints`, which comes back for the last one. The table
// takes no taps meanwhile.
//
// The game server pays when it gets the report, in `submitScore`. All before it is the client's own show, and all
// after it only presents what has been paid. The game may be killed at any step: see `GameReport`.
class SharedPostGameAnimation : public PostGameSteps {
    REGISTERED;

public:
    // The callback runs at most once; not at all when the report is refused, which leads straight to the lobby.
    static engine::Ref<SharedPostGameAnimation> Make(std::function<void(bool playAgain)> callback);

    void playAgain() { end(true); }
    void leave() { end(false); }

private:
    void startWonOrLoss();
    void endLossFlow(const ServerRequest::Ref &req);

    void showQuickDrawGame();
    void playQuickDrawGame();
    void showWellDone();
    void showInterstitial();
    void cashOurRemaingingCards();
    void burnCard(int value);
    void afterBurnOneUp(int value);
    void checkflow();
    void moveScoreToCenter();
    void launchAdPlacement();
    void afterAdplacement(bool watched);
    void submitScore();
    void sendReport();
    void afterSubmit(const ServerRequest::Ref &answer);
    void showDoubleXp();
    void doublePoints();
    void showDoublePointsEventXp();
    void doublePointsEvent();
    void drawLeaderboard();
    void afterSlideOut();
    void showTierProgress();
    void showChest();
    void showFireStreakBonus();
    void showPuzzle();
    void showCollection();
    void showGameFinalAction();
    void end(bool playAgain);

    Object _shield; // moves in front of the table, and swallows its taps
    float _burnCardSlideDuration = 0.2f;
    float _burnCardPointsDuration = 0.1f;

    std::function<void(bool)> _callback;
    engine::Ref<PlayState> _playState;
    engine::Ref<AdPlacement> _doublePoints;
    engine::Ref<SharedOneUpText> _burnOneUp;
    bool _pointsFlowActive = false;
    int _score = 0; // as shown after the report, with its doublings
    std::vector<CollectionItem> collectionPieces;
    EventSync::Events _events;
    std::size_t _eventCycleIndex = 0; // the first event that hasn't had its collection panel
};
