#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Waiting.h"
#include "platform/ads/AdPlayer.h"

namespace engine {
class Button;
}

// Offers an advertisement with a button, and shows its object only while the placement can play:
//
//     <object name="offer">
//         <AdWatchButton placementID="12" button="#watch" loadingArt="#spinner"/>
//         …
//
// By default it shows `loadingArt` during the view and `successArt` after it, and offers the view again when that was
// skipped or has failed. The dialog around it takes no input during a view. Whoever listens to `onMLPayout` shows what
// was paid. A view that counted renews the offer half a second later, if the placement allows another: for a single one
// say `DestroyButton` after success.
class AdWatchButton : public engine::Component {
    REGISTERED;

public:
    enum class UnavailableBehaviour { HideButton, DestroyButton, ShowUnavailableArt, DestroyObject };
    enum class BeforeViewBehaviour { ShowSuccessArt, ShowLoadingArt, HideButton, DestroyButton, BecomeUnavailable };
    enum class AfterViewBehaviour { Reload, ShowSuccessArt, HideButton, DestroyButton, BecomeUnavailable };
    using AfterSuccessfulViewBehaviour = AfterViewBehaviour;
    using AfterFailedViewBehaviour = AfterViewBehaviour;
    using Release = std::function<void()>; // of the server's answers, which are held during the view
    using SucessfulViewEvent = engine::BoundEvent<>;
    using MLPayoutEvent = engine::Event<std::shared_ptr<MarrowenML>, Release>;

    // Withdraws the offer, as `unavailableBehaviour` says.
    void unavailable();

    SucessfulViewEvent onSuccessfulView;
    MLPayoutEvent onMLPayout;

    void created() override;

private:
    using Object = engine::Ref<engine::SceneObject>;

    void placementRowUpdated();
    void check();
    void setUp();
    void offerWhenAvailable();
    void setInteractable(bool interactable);
    void showArt(const Object &art);
    void tap();
    void beforeView();
    void viewEnded(AdPlayer::ViewResult result);
    void afterView(AfterViewBehaviour behaviour);

    engine::Ref<engine::Button> button;
    int _placementID = 0;
    UnavailableBehaviour unavailableBehaviour = UnavailableBehaviour::DestroyButton;
    BeforeViewBehaviour beforeViewBehaviour = BeforeViewBehaviour::ShowLoadingArt;
    AfterSuccessfulViewBehaviour afterSuccessfulViewBehaviour = AfterViewBehaviour::ShowSuccessArt;
    AfterFailedViewBehaviour afterFailedViewBehaviour = AfterViewBehaviour::Reload;
    bool claimMLOnSuccess = true; // raises `onMLPayout`, if the placement has a payout
    Object availableArt;          // each of the four may be null
    Object loadingArt;
    Object unavailableArt;
    Object successArt;

    engine::Ref<AdPlacement> ap;
    std::shared_ptr<MarrowenML> mml; // null when no payout is to be told
    Release pause;                   // set during a view
    engine::Subscription _waiting;   // for the service, or for a video
};
