/*
 * Plays one effect per button and writes its name into the caption. Coins and stars fly from the
 * parent of the cards to the purse and the bar, and each landed coin comes back through countCoin
 * to move the amount and the bar. Fireworks and popcorn are destroyed when their time or flight is
 * over, while confetti stays until its button is tapped again.
 */
#include "dev/AnimationPage.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "ui/animation/ABAnimation.h"
#include "ui/animation/PolishingImageFill.h"
#include "ui/animation/PolishingPopObject.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/effects/PolishingScrollParallaxTray.h"
#include "ui/effects/SharedConfetti.h"
#include "ui/effects/SharedPopcorn.h"
#include "ui/lists/MonoTray.h"

using namespace engine;
using namespace ABAnimation;

// The scene parts are not assigned in this class but come in by these names, so a name changed
// here must be changed in the page too.
REGISTER(AnimationPage, Component) {
    field("_board", &AnimationPage::_board);
    field("_buttons", &AnimationPage::_buttons);
    field("_purse", &AnimationPage::_purse);
    field("_amount", &AnimationPage::_amount);
    field("_bar", &AnimationPage::_bar);
    field("_caption", &AnimationPage::_caption);
    field("_cards", &AnimationPage::_cards);
    field("_scenery", &AnimationPage::_scenery);
    field("_sky", &AnimationPage::_sky);
    method("tapCoins", &AnimationPage::tapCoins);
    method("tapFlight", &AnimationPage::tapFlight);
    method("tapFireworks", &AnimationPage::tapFireworks);
    method("tapConfetti", &AnimationPage::tapConfetti);
    method("tapPopcorn", &AnimationPage::tapPopcorn);
    method("tapAgain", &AnimationPage::tapAgain);
}

void AnimationPage::started() {
    for (int i = 0; i < 20; ++i)
        _cards->addDefaultChicklet();
    _scenery->init();
}

void AnimationPage::tapCoins() {
    _caption->setText("Burst_Sprite");
    // Runs once for a coin that has landed. The page is held by a Ref and tested, because a coin
    // may still be in the air when the page is gone; the coin is destroyed either way.
    const auto landed = [self = Ref(this)](const Piece &coin) {
        coin->destroy();
        if (self)
            self->countCoin();
    };
    Burst_Sprite(Sequence::make(), Anim_BurstSuck, "icons/coin", _cards->object().parent(), _purse, 12, 1, 0.05f, 1,
                 landed);
}

void AnimationPage::countCoin() {
    _amount->setText(std::to_string(++_coins));
    // The bar starts over every 24 coins: after 12 it stands at half, after 23 at 23/24, and the
    // 24th sets it back to 0.
    _bar->setValue(float(_coins % 24) / 24);
    PolishingPopObject::Make().setTargetObj(_purse).setDuration(0.06f).play();
}

// Five stars in a row show the way of each kind.
void AnimationPage::tapFlight() {
    static const std::pair<const char *, Flight *> kinds[] = {
        {"ArcUp", Anim_ArcUp},
        {"ArcDown", Anim_ArcDown},
        {"TossUp", Anim_TossUp},
        {"CurveUp", Anim_CurveUp},
        {"TossArcUp", Anim_TossArcUp},
        {"SimpleMove", Anim_SimpleMove},
        {"SlideFade", Anim_SlideFade},
        {"LiftMovePlace", Anim_LiftMovePlace},
        {"BurstSuck", Anim_BurstSuck},
        {"BurstSuckFade", Anim_BurstSuckFade},
        {"BurstFade", Anim_BurstFade},
        {"PopFly", Anim_PopFly},
        {"PopFly3D", Anim_PopFly3D},
        {"PopFly3D_Mild", Anim_PopFly3D_Mild},
        {"FountainFly3D", Anim_FountainFly3D},
    };
    // Each tap takes the next kind. There are 15, so the 16th tap starts again with ArcUp.
    const auto &[name, flight] = kinds[_flights++ % std::size(kinds)];
    _caption->setText(std::string("Anim_") + name);
    Burst_Sprite(Sequence::make(), flight, "icons/star", _cards->object().parent(), _bar, 5, 1, 0.12f);
}

void AnimationPage::tapFireworks() {
    _caption->setText("FireworkAnimation");
    const auto display = Helpers::create("dev/animationFireworks", {}, _sky);
    after(3, display.get(), [display] { display->destroy(); });
}

void AnimationPage::tapConfetti() {
    _caption->setText("SharedConfetti");
    // The Ref is not cleared here: the next tap makes new confetti because the Ref tests false
    // once its object is gone.
    if (_confetti)
        return _confetti->object().destroy();
    std::vector<std::string> pictures;
    // Held as std::string because a literal and a character pointer cannot be joined with +.
    for (const std::string kind : {"blue", "red", "yellow", "purple", "star", "puzzle"})
        pictures.push_back("confetti/confetti_" + kind);
    _confetti = SharedConfetti::Make(_sky, pictures, 0.4f, 4, 10, 12, -1, 0.45f);
}

void AnimationPage::tapPopcorn() {
    _caption->setText("SharedPopcorn");
    const Piece bubble = &SharedPopcorn::Make("")->object();
    // The bubble is set up at the caption and tossed to the board, and lives only as long as that
    // flight.
    Anim_TossArcUp(SetUpArt(bubble, _caption), bubble, _board, 1.5f).onComplete(bubble.get(), [bubble] {
        bubble->destroy();
    });
}

void AnimationPage::tapAgain() {
    _caption->setText("PolishingTransition");
    // The entrance starts from the callback of the exit, so the two never overlap on one part.
    // Board and buttons run independently of each other.
    _board->playExit([this] { _board->playEnter({}, 0.3f); });
    _buttons->playExit([this] { _buttons->playEnter({}, 0.3f); });
}
