// How a `SharedPlayCard` leaves the table, and what flies off it then. All of that outlives the card.

#include "game/views/SharedPlayCard.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorLog.h"
#include "core/values/Chance.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/HitArea.h"
#include "engine/motion/Motion.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "engine/value/Json.h"
#include "events/collections/ChickletCollectionCardReward.h"
#include "game/cards/PlayCard.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/SharedTopGameBar.h"
#include "game/scoring/StreakManager.h"
#include "game/views/CardMotion.h"
#include "game/views/SharedCard.h"
#include "game/views/SharedPlayPile.h"
#include "postgame/experience/SharedXp.h"
#include "postgame/payouts/ChickletMLTokenCardReward.h"
#include "postgame/report/ChestManager.h"
#include "ui/animation/ABAnimation.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

// Shared by the card, the streak mark and the chest, so that they land together.
constexpr float flightTime = 0.5f;

// The reference is tested when the function runs, not when it is made, because the object may have
// gone in between.
std::function<void()> destroying(const Ref<SceneObject> &object) {
    return [object] {
        if (object)
            object->destroy();
    };
}

// The scale at which a card on the layer UI is as large as the one on the pile.
float scaleOnPile(const Transform &card) {
    // A pile card 180 high and a card 240 high give 0.75. Without a pile the present scale is
    // returned, so the card keeps its size in flight.
    const auto views = Game::Context<SharedObjectManager>();
    if (!views || !views->sharedPlayPile())
        return card.localScale().y;
    return views->sharedPlayPile()->faceUpTransform()->transform().rect().height / card.rect().height;
}

// It rises with the streak.
void playStreakSound(float progress, float progressTwo) {
    // With progress 1 and progressTwo 0.5 the last argument is 0.125 + 0.5 + 0.5 = 1.125. Above
    // one half the other sound takes over, and 0.75 gives 2.5. With no streak at all it is 0.5.
    if (progressTwo > 0.5f)
        SoundPlayer::PlaySound("Generic/suction", 1, 2 * progressTwo + 1);
    else
        SoundPlayer::PlaySound("Generic/conga", 1, 0.25f * progressTwo + 0.5f * progress + 0.5f);
}

} // namespace

// --- The card ---

void SharedPlayCard::leaveTable() {
    // Comes before a leaving animation starts its own motions, since the kill would end those as
    // well. It stops the endless pulse and the growing, and rotateBack straightens a card caught
    // in a shake. With _cardInteractable off, neither a tap nor a new pulse gets through.
    _cardInteractable = false;
    _playCardGraphic->setEnabled(false);
    motion::kill(&object());
    rotateBack();
}

// It flies in front of table and pile, and lands upright in the size of the card that takes its place.
void SharedPlayCard::playPlayAnimation(const ScreenPosition &targetPosition, Callback callback, Callback coinCallback) {
    constexpr float pickedUp = 1.12f;
    // Must come before animateRewards, which clears _double and takes the mark away, while the
    // marker still needs both to find its starting point.
    animateDoubleXp();
    leaveTable();
    // The card is lifted before its pieces, which go to the topmost layer by default and so fly in
    // front of it.
    lift(&object(), CanvasManager::Layer::UI);
    animateRewards(std::move(coinCallback));
    animateStreak();

    Transform &place = object().transform();
    // Grows only after the pieces have been taken off, because lift gives them the size of the
    // card. From scale 1 it jumps to 1.12 and then shrinks to the size on the pile. The callback
    // runs before the card is destroyed, so it can still use the view.
    place.setScale(place.localScale().y * pickedUp);
    ABAnimation::Anim_TossUp(Sequence::make(), this, targetPosition, flightTime)
        .join(CardMotion::whirl(this, 3, flightTime))
        .join(scale(this, scaleOnPile(place), flightTime).ease(Ease::InCubic))
        .onComplete(nobody, inTurn(std::move(callback), destroying(&object())));
}

void SharedPlayCard::playShotAnimation(Callback callback, Callback coinCallback) {
    animateDoubleXp();
    leaveTable();
    SoundPlayer::PlaySound("Core/gun_shot");
    lift(&object());

    // The smoke is taken off the card so that it stays where the shot fell while the card drops
    // away. Its two seconds are bound to the smoke itself.
    const Object smoke = &_bulletSmokeController->object();
    smoke->setActive(true);
    lift(smoke);
    _bulletSmokeController->setTrigger("smoke");
    after(2, smoke.get(), destroying(smoke));
    after(0.15f, this, [this] { _bulletHole->setActive(true); });

    // Four flips of 0.2 s after a wait of 0.4 s end at 1.2 s, and the callback comes then, while
    // the card is still falling; it is hidden at 1.75 s. Each picture changes at zero width, where
    // the swap can't be seen. Only the picture is flipped, so the state stays as it was. The full
    // width is read while the steps are being built, before the first squeeze, or the card would
    // open to nothing.
    Sequence flicker = Sequence::make().wait(0.4f);
    for (const bool faceUp : {false, true, false, true})
        flicker.append(scaleX(this, 0, 0.1f).ease(Ease::InSine))
            .call(this, [this, faceUp] { _card->setFlip(faceUp); })
            .append(scaleX(this, object().transform().localScale().x, 0.1f).ease(Ease::OutSine));
    flicker.onComplete(nobody, inTurn(std::move(callback), nullptr));
    moveLocalY(this, -1000, 1.5f).delay(0.25f).ease(Ease::InQuad).onComplete(this, [this] {
        object().setActive(false);
    });
    rotate(this, {0, 0, -80}, 0.5f).delay(0.25f);
    animateRewards(std::move(coinCallback));
}

// The random wait of up to a second spreads out cards that are cleared together, so the callback
// comes one to two seconds after the call. Nothing is paid out: coins and chest fall with the
// card. It ends hidden, not destroyed.
void SharedPlayCard::playClearAnimation(Callback callback) {
    leaveTable();
    SoundPlayer::PlaySound("Core/cards/falling_whistle");
    Sequence::make()
        .wait(Helpers::RandomFloat(0, 1))
        .append(moveLocalY(this, -1500, 1).ease(Ease::InQuad))
        .join(rotate(this, {0, 0, 20}, 0.5f))
        .call(this, [this] { object().setActive(false); })
        .onComplete(nobody, inTurn(std::move(callback), nullptr));
}

// --- The streak ---

void SharedPlayCard::animateStreak() {
    const auto streak = Game::Context<StreakManager>();
    // Both values are kept for the landing, because other cards may move the streak on during the
    // flight. The sound plays for a card outside a streak too.
    const float one = streak ? streak->streakOneProgress() : 0, two = streak ? streak->streakTwoProgress() : 0;
    playStreakSound(one, two);
    if (!_streaking)
        return;
    _streakObject->setActive(true);
    // lift sets angle and scale itself, so the values for the flight have to follow it.
    lift(_streakObject);
    _streakObject->transform().setSize({128, 128});
    _streakObject->transform().setAngle(0);
    _streakObject->transform().setScale(0.3f);
    ABAnimation::Anim_CurveUp(Sequence::make(), _streakObject, "barMinStreakText", flightTime)
        .join(scale(_streakObject, 0.8f, flightTime).ease(Ease::OutBack))
        .onComplete(nobody, inTurn(destroying(_streakObject), [one, two] { triggerStreakUpdateAnimation(one, two); }));
}

void SharedPlayCard::triggerStreakUpdateAnimation(float progress, float progressTwo) {
    // Asked for again at the landing, as the manager may have gone since the flight began.
    if (const auto streak = Game::Context<StreakManager>())
        streak->onStreakAnimationComplete(progress, progressTwo);
}

// --- Rewards ---

// A card that still turns over must not show again what has left it.
void SharedPlayCard::animateRewards(Callback coinCallback) {
    // The exchange stands first so that the flag is cleared in any case. A card without coins
    // still goes on when there is a callback, or that callback would never come.
    if (std::exchange(_coin, false) || coinCallback)
        animateCoins(std::move(coinCallback));
    if (std::exchange(_chest, false))
        animateChest();
    if (std::exchange(_double, false)) {
        // This is the mark on the card, not the marker that animateDoubleXp sends to the bar. It
        // lands once more and has shrunk away after half a second.
        const Object mark = &_doubleXpAnimator->object();
        lift(mark);
        _doubleXpAnimator->setTrigger("land");
        scale(mark, 0, 0.2f).delay(0.3f).ease(Ease::InBack).onComplete(nobody, destroying(mark));
    }
    if (_playReward)
        animateFireModeRewards();
    animateRewardCells();
}

void SharedPlayCard::animateCoins(Callback coinCallback) {
    // Runs for a coin as it lands. The counter is looked up each time and may be missing, and then
    // only the sound and the removal remain.
    const auto land = [](const Object &coin) {
        playCoinSound();
        destroying(coin)();
        if (const Object counter = Scene::find("coinReceiver"))
            counter->send("catchIcon");
    };
    ABAnimation::Burst_Sprite(Sequence::make(), ABAnimation::Anim_BurstSuck,
                              TypeSelect::Select("currencies", Currency::Coins)->getString("sprite"), _coinState,
                              "coinReceiver", _playCard ? _playCard->coins() : 0, 1, 0.025f, 1, land)
        .onComplete(nobody, inTurn(std::move(coinCallback), nullptr));
    // Emptied only now that the burst has begun from the mark.
    _coinState->toState<StateCoinNone>();
}

void SharedPlayCard::playCoinSound() {
    // Bound to nobody, because the coin that asks for the sound is destroyed right after.
    after(0.5f, nobody, [] {
        SoundPlayer::PlayRandomSound({"Generic/coins1", "Generic/coins2", "Generic/coins3", "Generic/coins4"});
    });
}

void SharedPlayCard::animateChest() {
    // The picture inside is taken out before its holder is hidden, or it would vanish with it.
    // This needs a first child, which is gone after one flight; the cleared _chest keeps a second
    // call away.
    const Object chest = _chestObject->child(0);
    lift(chest);
    _chestObject->setActive(false);
    ABAnimation::Anim_TossUp(Sequence::make(), chest, "StateChestActive", flightTime)
        .join(resize(chest, {187, 187}, flightTime))
        .join(CardMotion::whirl(chest, 3, flightTime))
        .call(nobody, triggerChestOverAnimation)
        .append(scale(chest, 0, 0.15f).ease(Ease::InQuad))
        .onComplete(nobody, destroying(chest));
}

void SharedPlayCard::triggerChestOverAnimation() {
    if (const auto chests = Game::Context<ChestManager>())
        chests->onChestAnimationComplete.raise();
}

void SharedPlayCard::animateDoubleXp() {
    // Taking the marker out of the field lets it leave just once.
    const Ref<SharedXp> marker = std::exchange(_animatedXp, nullptr);
    if (!marker)
        return;
    // Ending the sinking also keeps animateDoubleXpLand from being called for a card that is on
    // its way out.
    motion::kill(&marker->object()); // it may still be sinking into the card
    // From the mark, if it has become one, so that the player sees a single one leave.
    const SceneObject &origin = _double ? _doubleXpAnimator->object() : marker->object();
    const glm::vec3 position = origin.transform().worldPosition();
    TransformExtensions::SetCanvasLayer(marker->object(), CanvasManager::Layer::UI);
    marker->object().transform().setWorldPosition(position);
    SoundPlayer::PlaySound("Core/doubleXP");
    scale(marker, 1, 0.2f).ease(Ease::OutBack);
    // Holds the marker and not the card, which may be destroyed before this runs.
    marker->triggerAnimation([marker] {
        const auto bar = Game::Context<SharedObjectManager>()->sharedTopGameBar();
        const Object place = bar->doubleXpArea();
        const auto stay = [marker, place] { // in the bar, wherever the window's shape puts that
            marker->object().setParent(place, true);
            marker->object().transform().setLocalPosition({0, 0, 0});
        };
        marker->setMoveAnimation(marker->object().transform().worldPosition(), place, 0, PostXPAnimation::AnimateRemain,
                                 nullptr, stay, 96);
        bar->setDoubleXP(&marker->object());
    });
}

// The display itself stays hidden: only its icons are seen, in flight.
void SharedPlayCard::animateFireModeRewards() {
    // A reward that fails to show is reported together with its content, and the card goes on
    // leaving.
    try {
        _firemodeDisplay->show(_playReward, true);
    } catch (const std::exception &failure) {
        ServerBase::ErrorLog("ML Token Null", -1,
                             {{"playReward", json::encode(_playReward->asArray())}, {"stackTrace", failure.what()}},
                             nullptr);
    }
    _firemodeDisplay->aToB(nullptr, 0.6f);
    SoundPlayer::PlaySound("Generic/items_popping_up");
}

// The cells leave a second apart, so they wait in the air where the card was.
void SharedPlayCard::animateRewardCells() {
    // Counts the children of both kinds, as the wait at the end has to cover them all. An empty
    // receiver is left on the card and goes with it.
    const std::size_t count = _rewardReceiver->childCount();
    if (count == 0)
        return;
    lift(_rewardReceiver);
    // The place among the siblings is the delay in seconds: of three cells the last shrinks from 2
    // s to 2.15 s, and the receiver is destroyed at 3 + 1 = 4 s.
    for (const auto &cell : _rewardReceiver->componentsBelow<ChickletMLTokenCardReward>()) {
        cell->aToB(nullptr, 1);
        scale(cell, 0, 0.15f).delay(float(cell->object().siblingIndex()));
    }
    for (const auto &cell : _rewardReceiver->componentsBelow<ChickletCollectionCardReward>())
        cell->animateOut();
    after(float(count) + 1, _rewardReceiver.get(), destroying(_rewardReceiver));
}
