/*
 * Plays the chest scene as a chain in which the end of one step starts the next, from the throw
 * and the fall to the opening and the contents. Both kinds of contents meet again in `closeChest`:
 * the pocket card through its landing callback, the coins when `_coinsToLand` is back at zero.
 * From there the chest slides out and `done` removes the panel. Nothing else ends the scene, so
 * each branch has to reach `closeChest`, and just once.
 */
#include "postgame/minigames/SharedPostGameChest.h"

#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "game/pocket/SharedPocketCardConverter.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/ModalBlocker.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr auto layer = CanvasManager::Layer::TopMost;
constexpr double mostIcons = 10;
constexpr float secondsOfSpilling = 0.75f;

std::shared_ptr<MarrowenML> coinPayout() {
    return Helpers::settingMML("chest_alt_payout");
}

// `fall` starts this together with the drop, which lands after 0.3 + 0.3 = 0.6 s, so the dust
// shows 0.1 s after the chest has come down.
void puff(const Ref<Image> &dust, float toX) {
    Sequence::make()
        .wait(0.7f)
        .append(moveLocal(dust, glm::vec2(toX, 0), 0.75f))
        .join(fade(dust, 1, 0.05f))
        .append(fade(dust, 0, 0.2f));
}

} // namespace

REGISTER(SharedPostGameChest, Component) {
    field("_mlDisplay", &SharedPostGameChest::_mlDisplay).required();
    field("_flyingBagSprite", &SharedPostGameChest::_flyingBagSprite).required();
    field("_chestArea", &SharedPostGameChest::_chestArea).required();
    field("_chestFallObj", &SharedPostGameChest::_chestFallObj).required();
    field("_chestOpenTransform", &SharedPostGameChest::_chestOpenTransform).required();
    field("_chestOpenAnimator", &SharedPostGameChest::_chestOpenAnimator).required();
    field("_chestFrontObj", &SharedPostGameChest::_chestFrontObj).required();
    field("_pocketCardHolder", &SharedPostGameChest::_pocketCardHolder).required();
    field("_rightDust", &SharedPostGameChest::_rightDust).required();
    field("_leftDust", &SharedPostGameChest::_leftDust).required();
    field("_animateCoin", &SharedPostGameChest::_animateCoin).required();
}

Ref<SharedPostGameChest> SharedPostGameChest::Make(int pocket, Callback callback) {
    const auto panel = Helpers::create<SharedPostGameChest>("shared/sharedPostGameChest");
    panel->_pocket = pocket;
    panel->_callback = std::move(callback);
    TransformExtensions::SetCanvasLayer(panel->object(), layer);
    return panel;
}

// --- Arriving ---

void SharedPostGameChest::started() {
    _cornerBag = Scene::find("chestBagImage");
    if (_cornerBag) {
        // The strap is read before the bag changes its parent; afterwards `parent()` would give
        // this panel.
        _strap = _cornerBag->parent()->component<Image>();
        _cornerBag->setParent(&object());
    }
    after(0.2f, this, [this] {
        throwBag();
        fall();
    });
}

void SharedPostGameChest::throwBag() {
    SoundPlayer::PlaySound("PostGame/throw");
    if (!_cornerBag)
        return;
    if (_strap)
        _strap->setEnabled(false);
    _cornerBag->component<Image>()->setSprite(_flyingBagSprite);
    rotate(_cornerBag, {0, 0, 85}, 0.5f).ease(Ease::Linear);
    moveAnchored(_cornerBag, {150, 150}, 0.5f).relative().ease(Ease::Linear);
}

void SharedPostGameChest::fall() {
    moveAnchoredY(_chestArea, -50, 0.3f).ease(Ease::Linear).delay(0.3f).onComplete(this, [this] {
        SoundPlayer::PlaySound("PostGame/thud");
        // The falling chest and the one that opens are two objects, swapped at the moment of the
        // thud.
        _chestFallObj->setActive(false);
        _chestOpenTransform->setActive(true);
        scaleY(_chestOpenTransform, 1, 0.3f).ease(Ease::OutElastic).onComplete(this, [this] { open(); });
    });
    puff(_rightDust, 415);
    puff(_leftDust, -347);
}

void SharedPostGameChest::open() {
    SoundPlayer::PlaySound("PostGame/cloth2");
    _chestOpenAnimator->setTrigger("open");
    after(0.5f, this, [this] { _chestFrontObj->setActive(true); });
    after(1, this, [this] { _pocket > 0 ? givePocketCard() : showCoins(); });
}

// --- What is in it ---

void SharedPostGameChest::givePocketCard() {
    // The converter is given this callback for later, and the panel may be gone by then, hence the
    // check.
    const auto landed = [self = Ref(this)] {
        if (self)
            self->closeChest();
    };
    const auto card = SharedPocketCardConverter::Make(_pocket, landed, false);
    card->object().setParent(_pocketCardHolder, false);
    card->object().transform().setAnchoredPosition({0, 0});
    // The card starts at the size of its holder and grows to 225 by 300 while it rises.
    card->object().transform().setSize(_pocketCardHolder->transform().rect().size());
    Sequence::make()
        .append(moveAnchoredY(card, 350, 0.5f))
        .join(resize(card, {225, 300}, 0.5f))
        .call(card.get(), [this, card] {
            card->object().setParent(&object()); // its way to the pocket leads in front of the chest
            card->playFlip();
        });
}

void SharedPostGameChest::showCoins() {
    _mlDisplay->object().setActive(true);
    _mlDisplay->show(coinPayout(), true);
    after(0.75f, this, [this] { spillCoins(); });
}

void SharedPostGameChest::spillCoins() {
    // The amount handed to the coin manager comes from the first token alone, and only when that
    // is coins, whereas the icons below come from each cell of the display.
    const auto first = Helpers::FirstToken(coinPayout());
    if (const auto coins = Game::Context<LocalCoinManager>();
        coins && first && Helpers::IsCurrency(*first, Currency::Coins))
        coins->foundCoins(int(first->target()));

    for (const Object &cell : _mlDisplay->chicklets()) {
        const Ref<Sprite> icon = cell->child("sprite")->component<Image>()->sprite();
        // A cell of 500 spills ten icons, one of 3 spills three, and an amount below 1 none. The
        // last icon of a cell waits the full 0.75 s, the others a random part of it.
        for (int left = int(std::min(cell->component<ChickletMLToken>()->amount(), mostIcons)); left > 0; --left) {
            // Counted when planned, not when launched; otherwise an early coin could land, bring
            // the count to zero and close the chest while others still wait.
            ++_coinsToLand;
            after(left == 1 ? secondsOfSpilling : Helpers::RandomFloat(0, secondsOfSpilling), this,
                  [this, icon] { launchCoin(icon); });
        }
    }
    // With no icon there is no landing that could close the chest.
    if (_coinsToLand == 0)
        closeChest();
}

void SharedPostGameChest::launchCoin(const Ref<Sprite> &icon) {
    const Object coin = _animateCoin->make(&object());
    coin->component<Image>()->setSprite(icon);
    coin->transform().setAnchoredPosition({Helpers::Random(-50, 75), 0});
    const Object counter = Scene::find("coinReceiver");
    // Without a counter the coin is its own goal: it has nowhere to go, but the flight still
    // completes and the count goes down.
    const ScreenPosition goal = counter ? counter : coin;
    // The two axes run over the same time with opposite easing, which bends the path.
    ABAnimation::FlyX(coin, goal, 0.6f).ease(Ease::InCirc);
    ABAnimation::FlyY(coin, goal, 0.6f).ease(Ease::OutCirc).onComplete(this, [this, coin, counter] {
        SoundPlayer::PlayRandomSound({"Generic/coins1", "Generic/coins2", "Generic/coins3", "Generic/coins4"});
        coin->destroy();
        if (counter)
            counter->send("catchIcon");
        if (--_coinsToLand == 0)
            closeChest();
    });
}

// --- Leaving ---

void SharedPostGameChest::closeChest() {
    SoundPlayer::PlaySound("PostGame/cloth2");
    _chestOpenAnimator->setTrigger("close");
    _mlDisplay->object().setActive(false);
    _chestFrontObj->setActive(false);
    after(0.5f, this, [this] { leave(); });
}

void SharedPostGameChest::leave() {
    // The dust of the landing is moved and used a second time for the departure.
    _rightDust->object().transform().setAnchoredPosition({300, -75});
    fade(_rightDust, 1, 0.2f);
    spin(_rightDust, 360, 1);
    _chestOpenAnimator->setTrigger("leave");
    moveAnchoredX(_chestArea, -2000, 0.5f).ease(Ease::Linear).onComplete(this, [this] { done(); });
}

void SharedPostGameChest::done() {
    // The callback is taken out first, because the panel that holds it is destroyed below. It runs
    // last, so that whatever it opens comes after this dialog has reported itself closed.
    const Callback callback = std::exchange(_callback, nullptr);
    CanvasManager::WorldSpaceOff(layer);
    object().component<ModalBlocker>()->modalClosed();
    object().destroy();
    if (callback)
        callback();
}
