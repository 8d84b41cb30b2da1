/*
 * Runs the offer of one placement on a button, from waiting for the service to the art shown after
 * the view. `check` waits for the service, `setUp` fetches the placement, and `offerWhenAvailable`
 * shows the offer or hides it and waits for a video. A tap locks the button and the dialog, holds
 * back the server's answers and plays; `viewEnded` then picks what follows. A set `pause` marks a
 * view under way and blocks both further taps and refreshes. An update of the player's placement
 * row begins again at `check`.
 */
#include "platform/ads/AdWatchButton.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "platform/ads/AdDriver.h"
#include "platform/ads/AdPlacement.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

// These strings are the names that markup uses, so renaming one breaks the markup that sets it.
// `button` is the one field that must be given.
REGISTER(AdWatchButton, Component) {
    field("button", &AdWatchButton::button).required();
    field("placementID", &AdWatchButton::_placementID);
    field("unavailableBehaviour", &AdWatchButton::unavailableBehaviour);
    field("beforeViewBehaviour", &AdWatchButton::beforeViewBehaviour);
    field("afterSuccessfulViewBehaviour", &AdWatchButton::afterSuccessfulViewBehaviour);
    field("afterFailedViewBehaviour", &AdWatchButton::afterFailedViewBehaviour);
    field("claimMLOnSuccess", &AdWatchButton::claimMLOnSuccess);
    field("onSuccessfulView", &AdWatchButton::onSuccessfulView);
    field("availableArt", &AdWatchButton::availableArt);
    field("loadingArt", &AdWatchButton::loadingArt);
    field("unavailableArt", &AdWatchButton::unavailableArt);
    field("successArt", &AdWatchButton::successArt);
    method("unavailable", &AdWatchButton::unavailable);
}

void AdWatchButton::created() {
    const auto placementRow = Game::Me()->getRowSet("ad_placements")->getOrCreate({_placementID});
    listen(placementRow->onUpdate, [this](const auto &) { placementRowUpdated(); });
    listen(button->click, [this] { tap(); });
    // Hidden until `offerWhenAvailable` finds that the placement can play.
    object().setActive(false);
    check();
}

void AdWatchButton::placementRowUpdated() {
    // Takes no taps at once, since the update may have used up the placement's views; the delayed
    // `check` then decides.
    setInteractable(false);
    after(0.5f, this, [this] {
        if (!pause) // a view that is under way decides for itself
            check();
    });
}

void AdWatchButton::check() {
    setInteractable(false);
    if (Config::HardwarePlatform() == HardwarePlatform::WebGL)
        object().destroy();
    else if (AdPlayer::IsReady())
        setUp();
    else
        _waiting = AdPlayer::OnLoaded().add(this, [this] { check(); });
}

void AdWatchButton::setUp() {
    _waiting.end();
    ap = AdPlayer::GetPlacement(_placementID);
    // The object stays hidden when the id is unknown.
    if (!ap)
        return;
    if (claimMLOnSuccess && MarrowenML::HasMarrowenMLContent(ap->type()->getString("payout")))
        mml = ap->type()->getMML("payout");
    offerWhenAvailable();
}

void AdWatchButton::offerWhenAvailable() {
    _waiting.end();
    // A button that was destroyed after a view makes the offer unavailable, so a later refresh
    // hides the whole object.
    const bool available = button && ap->isAvailable();
    object().setActive(available);
    setInteractable(available);
    if (available) {
        // Undoes an earlier `HideButton`, which switched off the button but not the object.
        button->object().setActive(true);
        showArt(availableArt);
    } else {
        // The placement listened to this event before this button did, so it has already taken
        // note of the video when the question is repeated.
        _waiting = ap->getDriver()->onVideoLoaded.add(this, [this] { offerWhenAvailable(); });
    }
}

void AdWatchButton::setInteractable(bool interactable) {
    if (button)
        button->setInteractable(interactable);
}

// Hides the others; with null all.
void AdWatchButton::showArt(const Object &art) {
    for (const Object &each : {availableArt, loadingArt, unavailableArt, successArt})
        if (each)
            each->setActive(each == art);
}

void AdWatchButton::tap() {
    if (!ap || pause)
        return;
    setInteractable(false);
    // Doubles as the mark of a running view, so it is set before anything that could lead to
    // another tap or refresh.
    pause = ServerRequest::ProcessResponsesPause(10);
    const auto dialog = object().componentAbove<MonoModal>(); // who left it would lose what the view brings
    const Release unlock = dialog ? dialog->interactabilityPause() : nullptr;
    // Comes before `play`, which can answer `Failed` at once: the art for the ending must be set
    // last.
    beforeView();
    // The lambda holds its own copies of both releases, because the button may be gone when the
    // view ends. The dialog and the server's answers are then still let go.
    ap->play([self = Ref(this), release = pause, unlock](AdPlayer::ViewResult result) {
        if (unlock)
            unlock();
        if (self)
            self->viewEnded(result);
        release();
    });
}

void AdWatchButton::beforeView() {
    switch (beforeViewBehaviour) {
    case BeforeViewBehaviour::ShowLoadingArt:
        return showArt(loadingArt);
    case BeforeViewBehaviour::ShowSuccessArt:
        // Shares the actions of `afterView`, which hides the other arts first.
        return afterView(AfterViewBehaviour::ShowSuccessArt);
    case BeforeViewBehaviour::HideButton:
        return afterView(AfterViewBehaviour::HideButton);
    case BeforeViewBehaviour::DestroyButton:
        return afterView(AfterViewBehaviour::DestroyButton);
    case BeforeViewBehaviour::BecomeUnavailable:
        return afterView(AfterViewBehaviour::BecomeUnavailable);
    }
}

void AdWatchButton::viewEnded(AdPlayer::ViewResult result) {
    // Clears the mark before anything else, so that `Reload` or a delayed `check` can offer the
    // next view.
    const Release release = std::exchange(pause, nullptr);
    if (result != AdPlayer::ViewResult::Watched) {
        release();
        // A skipped view gets no message, as the player ended it. For a failure the placement says
        // whether a video was missing or the server refused.
        if (result == AdPlayer::ViewResult::Failed)
            ModalMessage::Make(LocalizationLoader::GetLocalized(ap->reasonOfFailure()));
        return afterView(afterFailedViewBehaviour);
    }
    const Ref<AdWatchButton> self = this; // a listener may close the screen
    // The release goes along to the listeners together with the payout.
    if (mml)
        onMLPayout.raise(mml, release);
    if (self)
        afterView(afterSuccessfulViewBehaviour);
    onSuccessfulView.raise();
}

void AdWatchButton::afterView(AfterViewBehaviour behaviour) {
    // Removes what `beforeView` left, such as the loading art. `Reload` brings back `availableArt`
    // when the placement can play again.
    showArt(nullptr);
    switch (behaviour) {
    case AfterViewBehaviour::Reload:
        return offerWhenAvailable();
    case AfterViewBehaviour::ShowSuccessArt:
        return showArt(successArt);
    case AfterViewBehaviour::BecomeUnavailable:
        return showArt(unavailableArt);
    case AfterViewBehaviour::HideButton:
        // Hides the button alone, so whatever else the object holds stays visible.
        if (button)
            button->object().setActive(false);
        return;
    case AfterViewBehaviour::DestroyButton:
        if (button)
            button->object().destroy();
        return;
    }
}

void AdWatchButton::unavailable() {
    setInteractable(false);
    // Returns because nothing is left to show. The other behaviours go on to `unavailableArt`,
    // even when the button was hidden or destroyed.
    if (unavailableBehaviour == UnavailableBehaviour::DestroyObject)
        return object().destroy();
    if (unavailableBehaviour == UnavailableBehaviour::HideButton)
        afterView(AfterViewBehaviour::HideButton);
    if (unavailableBehaviour == UnavailableBehaviour::DestroyButton)
        afterView(AfterViewBehaviour::DestroyButton);
    // Comes after `afterView`, which hides all the art and would take this one away again.
    showArt(unavailableArt);
}
