#pragma once

#include "core/states/MonoStateMachine.h"
#include "data/player/CollectionItem.h"

#include <deque>

class DrawPile;
class LevelLayoutCreator;
class MonoModal;
class MoveHistory;
class PlayArea;
class PlayCard;
class PlayPile;
class ServerRequest;
class SharedObjectManager;
class SharedPostGameQuickDraw;
class TypeRow;
enum class RuleSet;

// One game from its start to its end: asks the server for the level, makes the table and the piles, deals each round,
// and decides between the next round, a win and a loss. A component of the play context, found with
// `Game::Context<PlayState>()`. Every game loads the scene anew, so it lives for exactly one, which has exactly one
// end.
class PlayState : public MonoStateMachine {
    REGISTERED;

public:
    // Null until the pre-game dialog has closed; they are there when the game's parts add their listeners.
    const std::shared_ptr<DrawPile> &drawPile() const { return _drawPile; }
    const std::shared_ptr<PlayPile> &playPile() const { return _playPile; }
    const std::shared_ptr<PlayArea> &playArea() const { return _playArea; }
    const std::shared_ptr<MoveHistory> &moveHistory() const { return _moveHistory; }

    // The level is known from the server's answer on, before the views are made.
    const std::shared_ptr<TypeRow> &levelRow() const { return _levelRow; }
    int rounds() const { return _rounds; }
    int currentRound() const { return _currentRound; } // from 0
    RuleSet ruleSet() const { return _ruleSet; }
    int minStreak() const; // -1 before the level is known
    int highestZindex() const;
    int getRemainingCardCount() const; // on the table and in the rounds to come

    bool trackingStreak() const { return _trackingStreak; } // the player has unlocked streaks
    bool streakMode() const { return _streakMode; }
    void startStreakMode() { _streakMode = true; }
    bool showStampedeCard() const { return _streakMode && _currentRound == _rounds - 1; }
    bool tutorialActive() const { return _tutorialActive; } // the one of the pocket power
    void setTutorialActive(bool active) { _tutorialActive = active; }

    void addGemsSpent(int gems) { _gemsSpent += gems; }
    void addCoinsSpent(int coins) { _coinsSpent += coins; }
    int gemsSpentThisGame() const { return _gemsSpent; }
    int coinsSpentThisGame() const { return _coinsSpent; }

    engine::Value collectionData;                      // the pieces that the server has allotted to this game
    std::vector<CollectionItem> existingCollectionIDs; // those not yet laid on a card

    // The player wants to leave: asks first, unless the cards are still to be dealt. Then nothing is lost, whatever the
    // server has heard of the game.
    void onQuit();
    // Both do nothing once the game's end is decided.
    void quitConfirmed();
    void toPostGame();     // gives the game up as lost
    bool canLeave() const; // until the last table is cleared or the game is given up
    bool isDecided() const { return _decided; }
    bool won() const { return _won; }

    // Makes this game the test of a level that waits for approval; -1 takes the first such level. Call it before the
    // server has answered.
    void levelApprovalOverride(int levelId);
    int drawCount = 0; // of such a test

    // What tutorials ask and tell by name. The first three are for a `Goto`: 1 for yes, 0 for no.
    static int hasBegun();                       // the player has made a move in this round
    static int hasCard(const std::string &name); // one of this name, as its layout calls it, lies on the table
    static int canPlay(const std::string &name); // that one fits on the pile
    bool isRoundActive() const;
    bool isFreeForLesson() const;            // the round is active, and no dialog lies over it
    bool isThisRoundActive(int round) const; // from 1
    bool isNotPlayable() const;
    Object playableCard() const;
    void removeRuleset();
    void wildExplained(); // a tap too many on the last line about the wild card spends none
    void preventPostGameOn();
    void preventPostGameOff() { _preventPostGame = false; }
    bool isQuickDrawShotReady();
    void quickDrawTutorialOver();

    engine::Event<> onPreGameBegin;
    engine::Event<> onRoundBegin;
    engine::Event<> onRoundEnd;
    engine::Event<int> onCurrentRoundUpdated;
    engine::Event<> onPostGameBegin; // the result is known
    engine::Event<> onQuitConfirm;

    void started() override;

private:
    // The states, in their order, stand in PlayStateCourse.cpp.
    struct StateBeforeDeal;
    struct StateFetching;
    struct StatePreGame;
    struct StatePreRound;
    struct StateRound;
    struct StatePostRound;
    struct StatePostGame;
    struct StatePostGameAnimation;
    struct StateExiting;

    void readAnswer(const ServerRequest &answer);
    void readLevel(); // throws when it is unknown or broken
    void setUpGame();
    void setUpRound(int drawPileSize);
    void layOutRewards();
    void collectionEventSetUp();
    void decide();
    void keepResult(bool won); // for the next start, should the game be killed before it is reported

    engine::Ref<SharedObjectManager> _sharedObjectManager;
    std::shared_ptr<LevelLayoutCreator> _levelLayoutCreator;
    std::shared_ptr<DrawPile> _drawPile;
    std::shared_ptr<PlayPile> _playPile;
    std::shared_ptr<PlayArea> _playArea;
    std::shared_ptr<MoveHistory> _moveHistory;

    std::string _name; // by which the server knows this game
    int _levelId = 0;
    std::shared_ptr<TypeRow> _levelRow;
    std::vector<int> _forcedRanks; // the first cards of the draw pile
    int _rounds = 0;
    int _currentRound = 0;
    RuleSet _ruleSet{};

    bool _trackingChest = true;  // the player has unlocked chests
    bool _chest = false;         // is still to be laid on a card
    std::deque<int> _coinSpread; // for each round to come
    bool _canDistributeCollectionItems = false;

    int _gemsSpent = 0;
    int _coinsSpent = 0;
    bool _trackingStreak = true;
    bool _tutorialActive = false;
    bool _streakMode = false;
    bool _levelApprover = false;

    engine::Ref<SharedPostGameQuickDraw> quickDraw; // looked up when a tutorial asks
    engine::Subscription _quitListener;
    engine::Ref<MonoModal> _quitQuestion;
    bool _preventPostGame = false;
    bool _isDealt = false;
    bool _decided = false;
    bool _won = false;
};
