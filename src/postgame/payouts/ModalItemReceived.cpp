#include "postgame/payouts/ModalItemReceived.h"

#include "core/effects/Particles.h"
#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/rows/Reading.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Button.h"
#include "social/friends/P2PListener.h"
#include "social/lobby/ModalLobby.h"
#include "ui/input/ModalBlocker.h"
#include "ui/modals/ModalStack.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

#include <cmath>

using namespace engine;

static constexpr float leavingTime = 0.5f;

REGISTER(ModalItemReceived, MonoModal) {
    field("_fireworks", &ModalItemReceived::_fireworks).required();
    field("_singleDisplay", &ModalItemReceived::_singleDisplay).required();
    field("_multiDisplay", &ModalItemReceived::_multiDisplay).required();
    field("_gridDisplay", &ModalItemReceived::_gridDisplay).required();
    field("_claimButton", &ModalItemReceived::_claimButton).required();
    field("_placeOfClaim", &ModalItemReceived::_placeOfClaim).required();
    field("_container", &ModalItemReceived::_container).required();
    field("_delay", &ModalItemReceived::_delay);
    field("_popSpeed", &ModalItemReceived::_popSpeed);
    method("tapClaim", &ModalItemReceived::tapClaim);
    state<StateSingle>("StateSingle");
    state<StateMultiple>("StateMultiple");
    state<StateGrid>("StateGrid");
}

// Elsewhere a price may lie behind "Okay": on a page, and at the table that of more cards.
static bool isOverLobby() {
    const auto stack = ModalStack::Current();
    return stack && stack->top() && stack->top().as<ModalLobby>();
}

// What is meant to be seen, with equal things added up.
static MarrowenML::Node filterDisplay(const MarrowenML::ML &mml) {
    const MarrowenML::Node shown = MarrowenML::Make("[]");
    for (const MarrowenML::ML &token : Helpers::TokensOf(mml)) {
        const auto leaf = std::dynamic_pointer_cast<MarrowenMLLeaf>(token);
        const Value *display = leaf ? leaf->data().find("display") : nullptr;
        if (!display || reading::wholeNumber(*display) == 1)
            shown->merge(token);
    }
    return shown;
}

Ref<ModalItemReceived> ModalItemReceived::Make(const MarrowenML::ML &mml, bool showFireworks) {
    const auto modal = create<ModalItemReceived>("modal/modalItemReceived", CanvasManager::Layer::TopMost);
    modal->make(mml, showFireworks);
    // Toasts would lie in front. The next frame, since none shall be made in a scene that is going.
    P2PListener::PauseToasts();
    modal->then(nobody, [] { nextFrame(P2PListener::UnpauseToasts); });
    return modal;
}

void ModalItemReceived::make(const MarrowenML::ML &mml, bool showFireworks) {
    SoundPlayer::PlaySound("Generic/Rise07");
    _fireworks->setActive(showFireworks);
    const MarrowenML::Node shown = filterDisplay(mml);
    if (const std::size_t count = shown->tokens().size(); count >= 10) {
        toState<StateGrid>();
        _delay = 0.35f;
    } else if (count >= 2) {
        toState<StateMultiple>();
    } else {
        toState<StateSingle>();
    }
    payout()->show(shown, true);
    payout()->fitGrid();
    for (const Object &cell : payout()->chicklets())
        cell->transform().setScale(0);
    after(_delay, this, [this] { popIn(); });
}

Ref<MLDisplay> ModalItemReceived::payout() const {
    return isIn<StateSingle>() ? _singleDisplay : isIn<StateMultiple>() ? _multiDisplay : _gridDisplay;
}

void ModalItemReceived::popIn() {
    const std::vector<Object> &cells = payout()->chicklets();
    if (_popIndex < cells.size()) {
        scale(cells[_popIndex], 1, _popSpeed).ease(Ease::OutElastic);
        Helpers::PlayParticles(cells[_popIndex]->componentsBelow<ParticleSystem>());
        // Each a half-tone higher, for an octave.
        SoundPlayer::PlaySound("Generic/itemPop", 1, std::exp2(std::min(float(_popIndex), 12.0f) / 12));
    }
    if (++_popIndex < cells.size()) {
        after(_delay, this, [this] { popIn(); });
    } else {
        _claimReady = true;
        checkClaimed();
    }
}

void ModalItemReceived::tapClaim() {
    _claimButton->setInteractable(false);
    if (std::exchange(_claimed, true))
        return;
    payout()->object().add<CanvasGroup>()->setBlocksTaps(false); // it is about to fly off
    _delay = 0.1f;
    _popSpeed = 0.5f;
    checkClaimed();
}

void ModalItemReceived::checkClaimed() {
    if (_claimed && _claimReady && !std::exchange(_done, true))
        after(0.5f, this, [this] { animateRewardsOut(); });
}

void ModalItemReceived::animateRewardsOut() {
    guarded([&] { payout()->aToB(nullptr, isIn<StateSingle>() ? 0.5f : 0.6f, 0.1f, true); });
    payout()->clear();
    _fireworks->setActive(false);
    // The counters shall be in the light when the icons land.
    if (const auto blocker = object().component<ModalBlocker>(); blocker && blocker->blocker()) {
        fade(blocker->blocker()->component<Image>(), 0, 0.45f).ease(Ease::InQuad);
        if (!isOverLobby())
            keepPlaceOfClaim(blocker->blocker());
    }
    scale(_container, 0.001f, leavingTime).ease(Ease::InCubic).onComplete(this, [this] { close(); });
    after(0.3f, this, [this] { letTapsThrough(); });
}

// "Okay" may cover a price that nobody has seen yet. Whoever taps on until it has gone buys nothing: its place takes
// taps for 0.4 seconds longer than the dialog exists. By the clock, since the shade's fade may be stopped.
void ModalItemReceived::keepPlaceOfClaim(const Object &shade) {
    _placeOfClaim->setParent(shade);
    _placeOfClaim->setActive(true);
    after(leavingTime + 0.4f, _placeOfClaim.get(), [place = _placeOfClaim] { place->destroy(); });
}

// One sees by now what lies behind. If that may be a price, the shade keeps taps for as long as "Okay" shows, so that
// whoever taps again, a little beside the first time, buys nothing.
void ModalItemReceived::letTapsThrough() {
    if (const auto taps = object().component<CanvasGroup>())
        taps->setBlocksTaps(false);
    if (const auto blocker = object().component<ModalBlocker>())
        isOverLobby() ? blocker->letTapsThrough() : blocker->ignoreTaps();
}
