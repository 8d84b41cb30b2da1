/*
 * Runs a card game on a clock of its own. The piles, the table and the history are built on this
 * object, and events carry the rounds along: a finished deal begins a round, a finished round
 * deals the next. Whatever takes time is booked with after in one queue ordered by due time, and
 * pass and settle work it off without real waiting. start must come before playSensibly.
 */
#include "game/autoplay/HeadlessGame.h"

#include "core/config/Settings.h"
#include "data/tables/TypeRow.h"
#include "game/autoplay/SensiblePlayer.h"
#include "game/cards/CardShow.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"

using engine::nobody;

namespace {

// Shows nothing, but takes as long as a card on the screen where the table waits for it.
class UnseenCard : public CardShow {
public:
    UnseenCard(CardGame &game, PlayCard &card) : _game(game), _card(card) {}

    void turnKey(Callback turned, Callback locksReached) override {
        _game.after(0.25f, &_card, turned);
        _game.after(1, &_card, locksReached);
    }
    void tossFromPocket(int, float delay, Callback landed) override {
        _game.after(delay + 0.5f, &_card, [landed] { run(landed); });
    }

private:
    CardGame &_game;
    PlayCard &_card;
};

} // namespace

HeadlessGame::Level HeadlessGame::Level::FromRow(const TypeRow &row) {
    Level level{.layout = row.getString("layout"),
                .deckSize = int(float(row.getInt("face_down_stack")) * Helpers::settingFloat("stack_multiplier")),
                .ruleSet = engine::parseEnum<RuleSet>(row.getString("rule_set")).value_or(RuleSet::Default),
                .minStreak = row.getInt("min_streak")};
    for (const engine::ValueList ranks = row.getJsonList("forced_cards").list(); const engine::Value &rank : ranks)
        level.forcedCards.push_back(int(rank.integer()));
    return level;
}

// Members are set up in the order of their declarations, so _level and _layout are ready when init
// fills _rounds. With 0 rounds isCleared would hold before a deal, hence the throw.
HeadlessGame::HeadlessGame(Level level)
    : _level(std::move(level)),
      _drawPile(std::make_shared<DrawPile>(*this)),
      _playPile(std::make_shared<PlayPile>(*this)),
      _playArea(std::make_shared<PlayArea>(*this)),
      _moveHistory(std::make_shared<MoveHistory>(*this)),
      _rounds(_layout.init(_level.layout)) {
    if (_rounds == 0)
        throw std::invalid_argument("The layout can't be played: " + _layout.problem());
}

CardGame::Signals HeadlessGame::signals() {
    return {onFlipEvent,  onWildUsed,    onPocketUsed,     onUndoUsed,
            onRevealUsed, onGunShotUsed, onExtraCardsUsed, onPostGameBegin};
}

std::unique_ptr<CardShow> HeadlessGame::makeShow(PlayCard &card) {
    return std::make_unique<UnseenCard>(*this, card);
}

int HeadlessGame::remainingCardCount() const {
    int count = _playArea->playCardCount();
    for (int round = _currentRound + 1; round < _rounds; ++round)
        count += _layout.getCardCount(round);
    return count;
}

// --- The course of the game ---

void HeadlessGame::start() {
    countStreaks();
    _playArea->addListeners();
    _playPile->addListeners();
    _moveHistory->addListeners();
    _playArea->onDealCompleted.listen(nobody, [this] { beginRound(); });
    _playArea->onRoundCompleted.listen(nobody, [this] { endRound(); });
    dealRound();
    settle();
}

void HeadlessGame::countStreaks() {
    // A draw opens a new streak, and plays count up the last. The opening card and three plays
    // give {0, 3}, another draw {0, 3, 0}; undoing that draw and one play leads back to {0, 2}.
    const auto count = [this](const auto &...) { ++_streaks.back(); };
    _playArea->onCardPlayed.listen(nobody, count);
    onWildUsed.listen(nobody, count);
    onPocketUsed.listen(nobody, count);
    _moveHistory->onStreakUpdate.listen(nobody, [this] { --_streaks.back(); });
    _drawPile->onDrawCard.listen(nobody, [this](const auto &) { _streaks.push_back(0); });
    _moveHistory->onDrawUndo.listen(nobody, [this] { _streaks.pop_back(); });
}

void HeadlessGame::dealRound() {
    const bool isFirst = _currentRound == 0;
    // Later rounds keep as many cards as are left. With 7 left and 20 in the layout the deck gets
    // 27, and the pile is filled up to 7 again. Forced cards are handed over once, since init adds
    // them to those still waiting.
    const int deckSize = isFirst ? _level.deckSize : _drawPile->pileSize();
    _deck.initalizeRandomizedDeck(_layout.getCardCount(_currentRound) + deckSize);
    _layout.setUpCards(_currentRound);
    _drawPile->init(deckSize, isFirst ? _level.forcedCards : std::vector<int>());
    _playArea->init(_layout.createLayout(_currentRound));
    _playArea->deal();
}

void HeadlessGame::beginRound() {
    if (_currentRound == 0)
        _drawPile->drawCard();
    _moveHistory->resetMoves();
    _playArea->setPause(false);
    _drawPile->addListeners();
    _roundActive = true;
}

void HeadlessGame::endRound() {
    _roundActive = false;
    // Unhooked until beginRound, so that taps between rounds draw nothing and no listener is there
    // twice.
    _drawPile->removeListeners();
    _playArea->setPause(true);
    if (++_currentRound < _rounds)
        dealRound();
}

bool HeadlessGame::playSensibly() {
    // After settling nothing is left to wait for, so Wait ends the loop just as GiveUp does, and
    // isWon is then false.
    for (settle(); !isCleared(); settle()) {
        const SensiblePlayer::Move move = SensiblePlayer::choose(*_playArea, *_playPile, *_drawPile);
        if (move.kind == move.Tap)
            move.card->cardTapped();
        else if (move.kind == move.Draw)
            onFlipEvent.raise();
        else
            break;
    }
    return isWon();
}

// --- The clock ---

void HeadlessGame::after(float seconds, engine::Owner owner, Callback callback) {
    // The owner is looked up when the time comes, not now. Callbacks due at the same moment run in
    // the order of booking.
    _waiting.emplace(_now + seconds, [owner, callback = std::move(callback)] {
        if (owner.exists())
            callback();
    });
}

void HeadlessGame::pass(float seconds) {
    const double end = _now + seconds;
    while (!_waiting.empty() && _waiting.begin()->first <= end) {
        // Taken out before it runs, since it may book more. With _now at its due time, a callback
        // at 0.25 that books 0.5 more is due at 0.75, and pass(1) from 0 still reaches it.
        const auto due = _waiting.extract(_waiting.begin());
        _now = due.key();
        due.mapped()();
    }
    _now = end;
}

void HeadlessGame::settle() {
    while (!_waiting.empty())
        pass(1);
}
