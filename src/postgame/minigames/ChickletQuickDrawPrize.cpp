/*
 * Shows a prize and, once it is earned, sees to it that its coins and points count for the running
 * game. unlockedAnimation() reads the amounts from the payout and registers a landing with the
 * `LocalCoinManager`; atoB() flies the prize off and hands that landing to the flight. process()
 * has to come first, since it supplies the payout.
 */
#include "postgame/minigames/ChickletQuickDrawPrize.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Tween.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/scoring/ScoreManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

#include <cmath>

using namespace engine;

// The server pays everything else; these two it takes from the game's report.
static LocalCoinManager::Find findOf(const MarrowenML::ML &payout) {
    LocalCoinManager::Find find;
    for (const MarrowenML::ML &token : Helpers::TokensOf(payout)) {
        // In the default rounding mode a half goes to the even neighbour: 2.5 counts as 2, 3.5 as
        // 4.
        const int amount = int(std::nearbyint(token->target()));
        if (Helpers::IsCurrency(*token, Currency::Coins))
            find.coins += amount;
        if (Helpers::IsCurrency(*token, Currency::TournamentPoints))
            find.points += amount;
    }
    return find;
}

static void countForGame(const LocalCoinManager::Find &find) {
    // Either manager may be absent from the context, and its share is then skipped.
    if (const auto coins = Game::Context<LocalCoinManager>())
        coins->foundCoins(find.coins);
    if (const auto score = Game::Context<ScoreManager>())
        score->givePoints(find.points);
}

REGISTER(ChickletQuickDrawPrize, MonoChicklet) {
    field("_layout", &ChickletQuickDrawPrize::_layout).required();
    field("_display", &ChickletQuickDrawPrize::_display).required();
    field("_shine", &ChickletQuickDrawPrize::_shine).required();
}

TieInDataSource ChickletQuickDrawPrize::process(TieInDataSource prize) {
    _payoutMl = prize.getMML("payout");
    _display->fillDisplay(_payoutMl);
    return prize;
}

void ChickletQuickDrawPrize::unlockedAnimation() {
    // Sets the flag and tests its old value in one step, so the landing is not registered twice.
    if (std::exchange(_animated, true))
        return;
    const LocalCoinManager::Find find = findOf(_payoutMl);
    // Registered before the delay below, so the prize counts from now on. The action holds its own
    // copy of the amounts and needs nothing from this chicklet.
    _landing = LocalCoinManager::Awaited([find] { countForGame(find); }, find);
    after(0.2f, this, [this] { // the bar has grown up to it
        SoundPlayer::PlaySound("Generic/Rise06");
        _shine->setActive(true);
        preferSize(_layout, {128, 128}, 0.5f).ease(Ease::OutBounce);
    });
}

void ChickletQuickDrawPrize::atoB(float delay, std::function<void()> callback) {
    after(delay, this, [this, callback = std::move(callback)] {
        object().child(0)->setActive(false);
        // Taking the landing out of its field leaves a second flight nothing to count.
        _display->aToB(inTurn(std::exchange(_landing, nullptr), callback), 0.6f, 0.1f, true);
    });
}
