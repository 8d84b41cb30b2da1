#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"
#include "game/cards/NumSuit.h"

namespace engine {
class SceneObject;
}

class CardShow;
class DrawPile;
class MarrowenML;
class MoveHistory;
class PlayArea;
class PlayCard;
class PlayPile;
class RandomizedDeckManager;
class TableShow;
enum class RuleSet;

// One game as the cards see it: where the table, the piles and the history find one another, and their only way to the
// player, the score, the clock and the screen. That is why the rules run the same in both kinds of game:
//
//     std::make_shared<PlayArea>();        // belongs to the play context, and is shown there
//     HeadlessGame game(level);            // needs no scene, no template and no server
//
// A move changes the rules' side at once; what the player sees of it follows through `TableShow` and `CardShow`.
class CardGame {
public:
    using Callback = std::function<void()>;
    using Reward = std::shared_ptr<MarrowenML>;

    // The game of whichever play context is live.
    static CardGame &InPlayContext();
    virtual ~CardGame() = default;

    virtual PlayArea &playArea() = 0;
    virtual PlayPile &playPile() = 0;
    virtual DrawPile &drawPile() = 0;
    virtual MoveHistory &moveHistory() = 0;
    virtual RandomizedDeckManager &deck() = 0;

    // What the cards follow, beside the taps on themselves.
    struct Signals {
        engine::Event<> &onFlipEvent; // a tap on the deck
        engine::Event<> &onWildUsed;
        engine::Event<int> &onPocketUsed;
        engine::Event<> &onUndoUsed;
        engine::Event<> &onRevealUsed;
        engine::Event<int> &onGunShotUsed;
        engine::Event<int, engine::Ref<engine::SceneObject>> &onExtraCardsUsed;
        engine::Event<> &onPostGameBegin;
    };
    virtual Signals signals() = 0;

    // --- The level ---

    virtual RuleSet ruleSet() const = 0;
    virtual int highestZindex() const = 0;      // of this round's layout
    virtual int remainingCardCount() const = 0; // on the table and in the rounds to come
    virtual bool endsWithFireModeCard() const { return false; }
    virtual void countDraw() {} // while a level is tested for approval

    // --- The player, who by default has nothing ---

    virtual int pointsOfLastPlay() const { return 0; }
    virtual int playablePocket() const { return Rank::None; } // the rank of a pocket card that leads on
    virtual bool ownsWildCard() const { return false; }

    // --- What is won on the table ---

    virtual Reward fireModeGifts() const { return nullptr; }
    virtual void collectCoins(int /*coins*/) {}
    virtual void collectChest() {}
    virtual void collectGift(const Reward & /*gift*/) {}
    virtual void collectPowerupReward(const Reward & /*reward*/) {}
    virtual void startDoubleXp() {}

    // --- Time and looks ---

    // Runs once after that many seconds, never at once, and not at all when the owner has gone.
    virtual void after(float seconds, engine::Owner owner, Callback callback) = 0;
    virtual TableShow &show() = 0;
    virtual std::unique_ptr<CardShow> makeShow(PlayCard &card) = 0;
};
