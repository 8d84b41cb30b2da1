#pragma once

#include "game/cards/NumSuit.h"
#include "game/cards/RuleSet.h"
#include "game/levels/LevelLayoutCreator.h"
#include "game/levels/RandomizedDeckManager.h"
#include "game/table/TableShow.h"

#include <algorithm>
#include <map>

class TypeRow;

// A whole game by the real rules, without scene, templates or server, and with a clock of its own: for measuring levels
// and for tests. It reads the game tables "settings" and "animations", and draws from `engine::Random::global`.
//
//     HeadlessGame game(HeadlessGame::Level::FromRow(*TypeSelect::Select("levels", 12)));
//     game.start();
//     wins += game.playSensibly();
//
// To play by hand, tap cards with `PlayCard::cardTapped`, raise the events below, and let time pass. The player owns no
// power-ups and scores nothing, unless a derived class answers otherwise.
class HeadlessGame : public CardGame {
public:
    struct Level {
        static Level FromRow(const TypeRow &row);

        std::string layout;
        int deckSize = 0;
        std::vector<int> forcedCards = {};
        RuleSet ruleSet = RuleSet::Default;
        int minStreak = 0;
    };

    // Throws std::invalid_argument when the layout can't be played.
    explicit HeadlessGame(Level level);

    // Deals the first round and draws the opening card. Who counts plays for the history listens before this.
    void start();
    // Lets `SensiblePlayer` play to the end, and tells whether it won.
    bool playSensibly();

    void pass(float seconds);
    void settle(); // until nothing is under way

    int currentRound() const { return _currentRound; } // from 0
    bool isRoundActive() const { return _roundActive; }
    bool isCleared() const { return _currentRound == _rounds; }
    bool isWon() const { return isCleared() && longestStreak() >= _level.minStreak; }
    int longestStreak() const { return std::ranges::max(_streaks); }

    // The player's taps and power-ups. Wild and pocket cards are put on the pile first.
    engine::Event<> onFlipEvent, onWildUsed, onUndoUsed, onRevealUsed, onPostGameBegin;
    engine::Event<int> onPocketUsed, onGunShotUsed;
    engine::Event<int, engine::Ref<engine::SceneObject>> onExtraCardsUsed;

    PlayArea &playArea() override { return *_playArea; }
    PlayPile &playPile() override { return *_playPile; }
    DrawPile &drawPile() override { return *_drawPile; }
    MoveHistory &moveHistory() override { return *_moveHistory; }
    RandomizedDeckManager &deck() override { return _deck; }
    Signals signals() override;

    RuleSet ruleSet() const override { return _level.ruleSet; }
    int highestZindex() const override { return _layout.highestZindex(); }
    int remainingCardCount() const override;

    void after(float seconds, engine::Owner owner, Callback callback) override;
    TableShow &show() override { return _show; }
    std::unique_ptr<CardShow> makeShow(PlayCard &card) override;

private:
    void countStreaks();
    void dealRound();
    void beginRound();
    void endRound();

    Level _level;
    RandomizedDeckManager _deck;
    LevelLayoutCreator _layout{*this};
    std::shared_ptr<DrawPile> _drawPile;
    std::shared_ptr<PlayPile> _playPile;
    std::shared_ptr<PlayArea> _playArea;
    std::shared_ptr<MoveHistory> _moveHistory;
    TableShow _show;

    int _rounds;
    int _currentRound = 0;
    bool _roundActive = false;
    std::vector<int> _streaks{0}; // the last one is running

    double _now = 0;
    std::multimap<double, Callback> _waiting; // by the time at which they are due
};
