/*
 * Plays the reward herd from start to end. `Make` stores the rewards of the setting, `started`
 * sends the bull off, and `update` watches its position until it is far enough to lay the rewards
 * on the cards. The end of the run destroys the object.
 */
#include "game/powerups/SharedPowerupRewards.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "game/cards/PlayCard.h"
#include "game/round/PlayState.h"
#include "game/table/PlayArea.h"
#include "postgame/payouts/ChickletMLTokenCardReward.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(SharedPowerupRewards, Component) {
    field("_bull", &SharedPowerupRewards::_bull).required();
    field("_bullAnimator", &SharedPowerupRewards::_bullAnimator).required();
    field("_dustAnimator", &SharedPowerupRewards::_dustAnimator).required();
    field("_rewardDisplay", &SharedPowerupRewards::_rewardDisplay).required();
}

Ref<SharedPowerupRewards> SharedPowerupRewards::Make(int powerupRewardID) {
    const auto herd = Helpers::create<SharedPowerupRewards>("shared/sharedPowerupRewards");
    herd->make(powerupRewardID);
    return herd;
}

void SharedPowerupRewards::make(int powerupRewardID) {
    _rewardML = Helpers::settingMML(powerupRewardID);
}

void SharedPowerupRewards::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
    // In about half of the runs the bull gets its red look.
    if (Helpers::RandomFloat(0, 1) < 0.5f)
        _bullAnimator->setTrigger("red");
    _dustAnimator->setTrigger("dust");
    SoundPlayer::PlaySound("Core/streak/bulls_running_short");
    // At an even pace, so that the bull passes the point that `update` waits for at a steady
    // speed.
    moveAnchoredX(_bull, 2500, 3).ease(Ease::Linear).onComplete(this, [this] { done(); });
}

void SharedPowerupRewards::update() {
    // The flag is raised only once the position is reached, as `&&` skips the exchange before
    // that. It then keeps the later frames from laying the rewards again.
    if (_bull->transform().anchoredPosition().x > -200 && !std::exchange(_rewardsAnimated, true))
        animateRewards();
}

void SharedPowerupRewards::animateRewards() {
    const auto cards = Game::Context<PlayState>()->playArea()->getRandomPlayCards(false);
    const auto tokens = Helpers::TokensOf(_rewardML);
    // Tokens and cards are paired until either runs out: five tokens on three cards lay three
    // rewards, and the other two are dropped.
    for (std::size_t i = 0; i < std::min(tokens.size(), cards.size()); ++i) {
        const auto cell = _rewardDisplay->addDefaultChicklet()->component<ChickletMLTokenCardReward>();
        cell->setToken(std::dynamic_pointer_cast<MarrowenMLLeaf>(tokens[i]));
        cards[i]->addPowerupReward(tokens[i], &cell->object());
    }
}
