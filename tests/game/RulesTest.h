/*
 * Sets up small card tables for tests of the rules and plays on them without a screen. A Round is
 * written out as the JSON of a level, from which begin() builds and starts a TestGame; tap(),
 * draw() and undo() then act on it the way a player would. TestGame answers the rules' questions
 * from plain fields, to be set by the test, and logs what it is told in one string.
 */
#pragma once

#include "data/tables/TypeSelect.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "game/autoplay/HeadlessGame.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "tests/support/EngineTest.h"

// A card of a test's layout. Cards of one column cover one another, the later on top; columns lie apart.
struct Laid {
    int rank;
    int column;
    Trap trap = Trap::None;
    bool faceDown = false;
};
using Round = std::vector<Laid>;

// All cards share y 0, and z is the number of cards written so far, so the order of the list is
// the order of the stack: the second card of a round gets z 1.
inline std::string layoutOf(const std::vector<Round> &rounds) {
    engine::ValueList written;
    for (const Round &round : rounds) {
        engine::ValueList cards;
        for (const Laid &card : round)
            cards.add(engine::ValueMap{{"x", card.column * 200},
                                       {"y", 0},
                                       {"z", cards.size()},
                                       {"cardNum", card.rank},
                                       {"face_down", int(card.faceDown)},
                                       {"trap", int(card.trap)}});
        written.add(cards);
    }
    return engine::json::encode(engine::ValueMap{{"rounds", written}});
}

// A game without a screen whose player can own things, and which writes down what it is told.
class TestGame : public HeadlessGame, public TableShow {
public:
    using HeadlessGame::HeadlessGame;
    using Callback = CardGame::Callback;

    // The event is raised only once the pile has taken the card, so a refused card doesn't count
    // as used. The local pocket hides the field of the same name.
    bool playFromPanel(int rank) {
        const bool pocket = rank != Rank::Wild;
        if (!playPile().playCard(std::make_shared<NumSuit>(rank, pocket ? Suit::Pocket : Suit::Wild), pocket))
            return false;
        pocket ? onPocketUsed.raise(rank) : onWildUsed.raise();
        return true;
    }

    int playablePocket() const override { return pocket; }
    bool ownsWildCard() const override { return wild; }
    bool endsWithFireModeCard() const override { return fireModeCard; }
    Reward fireModeGifts() const override { return gifts; }
    // A word and a space are added per call, so that a test can compare order and number at once:
    // two draws read "draw draw ".
    void countDraw() override { told += "draw "; }
    void collectCoins(int coins) override { told += std::to_string(coins) + "coins "; }
    void collectChest() override { told += "chest "; }
    void collectGift(const Reward &) override { told += "gift "; }
    void collectPowerupReward(const Reward &) override { told += "reward "; }
    void startDoubleXp() override { told += "double "; }

    // The game is its own show, so shakes and refusals land in the same string as the rewards.
    TableShow &show() override { return *this; }
    void shakePocket(int) override { told += "pocket "; }
    void shakeWild() override { told += "wild "; }
    void refusePocketCard(int) override { told += "refused "; }

    int pocket = Rank::None;
    bool wild = false;
    bool fireModeCard = false;
    Reward gifts;
    std::string told;
};

// The rules alone, on small tables whose ranks and draws are known.
class RulesTest : public EngineTest {
protected:
    RulesTest() {
        // A fixed seed makes the chance in a test the same on each run.
        engine::Random::global() = engine::Random(1);
        setTable("animations", R"({"1": {"name": "deal_delay", "length": 0.15},
            "2": {"name": "max_deal_time", "length": 2}, "3": {"name": "reveal_time", "length": 1}})");
        setSettings({});
    }
    ~RulesTest() override { EXPECT_EQ(complaints, std::vector<std::string>()); }

    static void setTable(const std::string &name, const std::string &rows) {
        TypeSelect::registerTable(std::make_shared<TypeTable>(name, engine::json::decode(rows).map()));
    }
    static void setSettings(const engine::ValueMap &values) {
        // Rows are built afresh, so a setting from an earlier call is not carried over. Added rows
        // are numbered from 1 by the size so far, which stays clear of 124 in tables as small as
        // these.
        engine::ValueMap rows{{"124", engine::ValueMap{{"name", "smallest_points"}, {"value", 5}}}};
        for (const auto [name, value] : values)
            rows.set(std::to_string(rows.size()), engine::ValueMap{{"name", name}, {"value", value}});
        setTable("settings", engine::json::encode(rows));
    }

    // The first of the draws opens the game.
    void begin(const Round &round, const std::vector<int> &draws, RuleSet rule = RuleSet::Default) {
        // The deck is exactly as large as the list of draws, so no draw is left to chance.
        begin({layoutOf({round}), int(draws.size()), draws, rule});
    }
    void begin(const HeadlessGame::Level &level) {
        game = std::make_unique<TestGame>(level);
        game->start();
        // Taken before any play, so that a place in the list still means the same card after
        // others have left the table.
        cards = table().playCards();
    }

    PlayArea &table() { return game->playArea(); }
    PlayPile &pile() { return game->playPile(); }
    DrawPile &deck() { return game->drawPile(); }

    // Cards go by their place in the layout. Whether the pile has grown.
    bool tap(std::size_t card) {
        const std::size_t before = pile().cardStack().size();
        cards.at(card)->cardTapped();
        return pile().cardStack().size() > before;
    }
    // A refused draw gives the old top rank, so use a next card of another rank to tell the two
    // apart.
    int draw() {
        game->onFlipEvent.raise();
        return pile().topRank();
    }
    void undo() { game->onUndoUsed.raise(); }

    std::unique_ptr<TestGame> game;
    PlayArea::Cards cards; // of the first round
};
