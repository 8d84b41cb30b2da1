// Ten thousand games on random tables, by a player who taps and uses power-ups at any moment.

#include "core/values/Chance.h"
#include "engine/object/SceneObject.h"
#include "game/autoplay/SensiblePlayer.h"
#include "game/cards/CardShow.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "tests/game/RulesTest.h"

#include <set>

using namespace engine;

namespace {

bool oneIn(int cases) {
    return Helpers::Random(0, cases) == 0;
}

// Keys lie on top and locks at the bottom, so that every round can be cleared.
ValueList randomRound() {
    const int count = Helpers::Random(1, 16);
    const bool hasLocks = count >= 4 && oneIn(2);
    constexpr Trap others[] = {Trap::BalloonUp, Trap::BalloonDown, Trap::Horse};
    ValueList cards;
    for (int z = 0; z < count; ++z) {
        Trap trap = oneIn(3) ? others[Helpers::Random(0, 3)] : Trap::None;
        if (hasLocks && z < 2)
            trap = Trap::Lock;
        if ((hasLocks && z == count - 1) || (z >= 2 && oneIn(12)))
            trap = Trap::Key;
        cards.add(ValueMap{{"x", Helpers::Random(-600, 600)},
                           {"y", Helpers::Random(-250, 250)},
                           {"z", z},
                           {"rot", Helpers::Random(0, 360)},
                           {"cardNum", oneIn(5) ? Helpers::Random(1, 14) : 0},
                           {"face_down", int(oneIn(2))},
                           {"trap", int(trap)}});
    }
    return cards;
}

HeadlessGame::Level randomLevel() {
    ValueList rounds;
    for (int round = Helpers::Random(1, 4); round > 0; --round)
        rounds.add(randomRound());
    return {json::encode(ValueMap{{"rounds", rounds}}),
            Helpers::Random(2, 25),
            {Helpers::Random(1, 14)},
            RuleSet(Helpers::Random(0, 6))};
}

// All that a move changes and its undo must put back.
struct Position {
    std::set<std::tuple<int, int, bool, bool>> table; // id, rank, open, horse
    std::vector<std::pair<const NumSuit *, int>> pile;
    int drawn, score, streak;

    bool operator==(const Position &) const = default;
};

// One game with the real score and streak, and books kept on every card.
class AuditedGame : public TestGame {
public:
    AuditedGame();
    ~AuditedGame() override { _managers->destroy(); }

    void actAtRandom();
    void finish();
    void audit();

    int pointsOfLastPlay() const override { return _score->pointsOfLastPlay(); }
    std::unique_ptr<CardShow> makeShow(PlayCard &card) override {
        _laidOut.push_back(&card);
        return TestGame::makeShow(card);
    }

    int undos = 0;

private:
    Position position();
    void move(const std::function<void()> &make);
    void tap(PlayCard &card);
    void undo();
    void useBarrier(bool used);
    void giveBonus();

    Ref<SceneObject> _managers = SceneObject::make("managers");
    Ref<StreakManager> _streaks = _managers->add<StreakManager>();
    Ref<ScoreManager> _score = _managers->add<ScoreManager>();

    std::vector<PlayCard *> _laidOut;
    std::map<const NumSuit *, int> _shots;
    int _stock = 0;     // cards that the draw pile was given
    int _extrasDue = 0; // and those still to arrive
    int _drawn = 0;     // and not undone
    int _fromPanel = 0; // wild and pocket cards
    int _roundsEnded = 0;
    std::vector<Position> _before; // each move that can be undone
};

AuditedGame::AuditedGame() : TestGame(randomLevel()) {
    _streaks->init(0, 10, 25);
    playArea().onCardPlayed.listen(nobody, [this](const auto &card) {
        _streaks->cardPlayed();
        _score->scoreUpdate(*card);
    });
    drawPile().onDrawCard.listen(nobody, [this](const auto &) { _streaks->streakEnd(), ++_drawn; });
    moveHistory().onDrawUndo.listen(nobody, [this] { _streaks->undoStreakEnd(), --_drawn; });
    moveHistory().onStreakUpdate.listen(nobody, [this] { _streaks->setStreak(); });
    moveHistory().onScoreUpdate.listen(nobody, [this](int points) { _score->givePoints(-points); });
    playArea().onRoundCompleted.listen(nobody, [this] { _before.clear(), ++_roundsEnded; });
    start();
    _stock = drawPile().pileSize() + _drawn;
}

Position AuditedGame::position() {
    Position now{.table = {}, .pile = {}, .drawn = _drawn, .score = _score->score(), .streak = _streaks->streak()};
    for (const auto &card : playArea().playCards())
        now.table.emplace(card->id(), card->rank(), card->playable(), card->carriesHorse());
    for (const auto &card : playPile().cardStack())
        now.pile.emplace_back(card.get(), card->cardNum());
    return now;
}

// A play or a draw: either it puts a card on the pile, or it changes nothing.
void AuditedGame::move(const std::function<void()> &make) {
    _before.push_back(position());
    const std::size_t height = playPile().cardStack().size();
    make();
    if (playPile().cardStack().size() == height) {
        EXPECT_TRUE(position() == _before.back());
        _before.pop_back();
    }
}

void AuditedGame::tap(PlayCard &card) {
    const int shots = playArea().pendingShots();
    if (shots == 0)
        return move([&] { card.cardTapped(); });
    card.cardTapped();
    _shots[card.cardInfo().get()] += playArea().pendingShots() < shots;
}

void AuditedGame::undo() {
    const bool possible =
        !_before.empty() && !playArea().isKeyInFlight() && playPile().activeCard()->suit() != Suit::Pocket;
    const Position expected = possible ? _before.back() : position();
    if (possible)
        _before.pop_back(), ++undos;
    onUndoUsed.raise();
    EXPECT_TRUE(position() == expected);
}

void AuditedGame::useBarrier(bool used) {
    if (used)
        _before.clear(), _streaks->cardPlayed(), ++_fromPanel;
}

// Such as a quick draw's. No undo takes it back.
void AuditedGame::giveBonus() {
    _score->givePoints(250);
    for (Position &position : _before)
        position.score += 250;
}

void AuditedGame::actAtRandom() {
    const int roll = Helpers::Random(0, 100);
    const auto fitting = playPile().checkPlayable();
    if (roll < 15) {
        pass(Helpers::RandomFloat(0, 2));
    } else if (roll < 25) {
        tap(*engine::Random::global().pick(_laidOut));
    } else if (roll < 60 && fitting) {
        tap(*fitting);
    } else if (!isRoundActive() || playArea().pendingShots() > 0) {
        pass(0.3f); // neither the deck nor the panel takes taps
    } else if (roll < 70) {
        move([this] { onFlipEvent.raise(); });
    } else if (roll < 92) {
        undo();
    } else if (roll < 94) {
        useBarrier(playFromPanel(Rank::Wild));
    } else if (roll < 97) {
        const int rank = Helpers::Random(2, 10);
        const bool used = playFromPanel(rank);
        useBarrier(used);
        if (used && oneIn(4))
            playArea().startPocketReward(rank);
    } else if (roll < 98) {
        _before.clear();
        onGunShotUsed.raise(Helpers::Random(1, 3));
    } else if (roll < 99) {
        onRevealUsed.raise();
        giveBonus();
    } else {
        _extrasDue += 3;
        onExtraCardsUsed.raise(3, nullptr);
    }
}

// With wild cards enough, nothing may keep a table from being cleared.
void AuditedGame::finish() {
    for (settle(); !isCleared(); settle()) {
        const auto sensible = SensiblePlayer::choose(playArea(), playPile(), drawPile());
        ASSERT_NE(sensible.kind, sensible.Wait);
        if (sensible.card) {
            tap(*sensible.card);
        } else {
            ASSERT_TRUE(playFromPanel(Rank::Wild));
            useBarrier(true);
        }
    }
    EXPECT_EQ(_roundsEnded, currentRound());
    EXPECT_EQ(drawPile().pileSize() + _drawn, _stock + _extrasDue);
}

// Every card of a layout lies on the table, or went to the pile or was shot as often as it had to; all others on the
// pile came from the deck or the panel.
void AuditedGame::audit() {
    int fromTable = 0;
    for (PlayCard *card : _laidOut) {
        const auto onTable = std::ranges::count(playArea().playCards(), card, &PlayArea::Card::get);
        const auto onPile = std::ranges::count(playPile().cardStack(), card->cardInfo());
        ASSERT_EQ(onTable + card->carriesHorse() + onPile + _shots[card->cardInfo().get()],
                  card->trap() == Trap::Horse ? 2 : 1);
        fromTable += int(onPile);
        if (onTable && isRoundActive()) {
            ASSERT_EQ(card->playable(), playArea().checkPlayable(*card));
            ASSERT_TRUE(card->showsFace() || !card->playable());
        }
    }
    ASSERT_EQ(std::ssize(playPile().cardStack()), fromTable + _drawn + _fromPanel);
}

// The parameter is the seed of a thousand games.
class RandomGamesTest : public RulesTest, public testing::WithParamInterface<int> {};

TEST_P(RandomGamesTest, EveryCardIsAccountedForAndEveryUndoIsExact) {
    engine::Random::global() = engine::Random(std::uint64_t(GetParam()));
    setSettings({{"force_playable_chance", 0.1}, {"force_playable_chance_max", 0.5}});
    setTable("streak_bonus",
             R"({"1": {"streak_length": 0, "xp_bonus": 10}, "2": {"streak_length": 3, "xp_bonus": 25}})");

    int undos = 0;
    for (int number = 0; number < 1000 && !HasFailure(); ++number) {
        SCOPED_TRACE("game " + std::to_string(number));
        AuditedGame played;
        for (int actions = Helpers::Random(20, 200); actions > 0 && !played.isCleared() && !HasFailure(); --actions)
            played.actAtRandom();
        played.audit();
        played.finish();
        played.audit();
        undos += played.undos;
    }
    EXPECT_GT(undos, 5000);
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomGamesTest, testing::Range(0, 10));

} // namespace
