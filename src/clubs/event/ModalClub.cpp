/*
 * Sets up the club screen, keeps what outlasts its states, and answers its buttons. `make`
 * publishes the screen as the current one, locks the top bar, subscribes to the player's rows and
 * to the draw machine, and then calls `reset`, which starts the loading. While a draw runs, a
 * counted lock keeps the screen from being used. Once the draw area is at rest, `movePendingCC`
 * brings a lifted card home and then shows unread club news.
 */
#include "clubs/event/ModalClub.h"

#include "clubs/draws/DrawAreaMachine.h"
#include "clubs/draws/LiftedCards.h"
#include "clubs/draws/SharedDrawCardRollout.h"
#include "clubs/leaderboard/ModalAllianceLeaderboard.h"
#include "clubs/lobby/ModalClubNewsUpdated.h"
#include "clubs/membership/Alliance.h"
#include "clubs/membership/ModalAllianceInfo.h"
#include "clubs/rules/ModalClubEventHelp.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Static.h"
#include "engine/motion/Tween.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/DropDown.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "game/round/ModalGameWait.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "shop/items/Shelves.h"
#include "shop/screens/ModalShop.h"
#include "shop/screens/ModalShopTabbed.h"
#include "ui/animation/ABAnimation.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/input/InputLock.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

// Seconds in which the screen usually has loaded. A server that is silent must not keep the player here.
static constexpr float longestLocked = 3;

// Cards ask for it whenever they are shown, which is too often for a search of the scene.
static Static<Ref<ModalClub>> current;

Ref<ModalClub> ModalClub::Make() {
    const auto screen = open<ModalClub>("modal/modalClub");
    // `open` may give nothing; the caller then gets null and no screen is set up.
    if (screen)
        screen->make();
    return screen;
}

Ref<ModalClub> ModalClub::Current() {
    return *current;
}

void ModalClub::make() {
    const auto me = Game::Me();
    *current = this;
    // Remembered so that `meUpdated` can notice a change of club later on.
    _club = me->getInt("alliance");
    _devFlag = me->isDev();
    _forceCollection = std::max(0, me->getInt("force_club"));
    _unlockTopBar = lockFor(object(), Scene::first<SharedTopBar>());
    // The bar is released by whichever comes first: these 3 seconds, `StateActive` or
    // `StateNoEvent`. The function is thus called more than once, again after each reload.
    after(longestLocked, this, _unlockTopBar);
    if (_collectionSetDropDownChoice)
        _collectionSetDropDownChoice->object().destroy();
    // Stays on until `fillLeaders` has put the members in.
    _gridLeaders->setFilling(true);
    listen(me->defaultRow()->onUpdate, [this](const auto &) { meUpdated(); });
    listen((*me)["club_collection_items"]->onUpdate, [this](const auto &) { doFillCollectionItems(); });
    listen(_drawMachine->onDrawStart, [this] { lockUI(); });
    listen(_drawMachine->onDrawComplete, [this] { unlockUI(); });
    // Last, so that the listeners are in place before loading starts.
    reset();
}

void ModalClub::onDestruction() {
    StackableModal::onDestruction();
    dropLiftedCards();
}

void ModalClub::showClock(bool running) {
    _eventTimeLeft->object().parent()->setActive(running);
}

void ModalClub::meUpdated() {
    // Compares with the club from `make`, so a move to another club closes the screen just as
    // leaving does.
    if (Game::Me()->getInt("alliance") != _club)
        leave();
}

// Only the first lock and the last unlock touch the screen. After two locks, one unlock leaves
// `_locks` at 1 and the screen off; the second brings it to 0 and switches it on. An unlock
// without a lock is ignored.
void ModalClub::lockUI() {
    if (++_locks == 1)
        setLocked(true);
}

void ModalClub::unlockUI() {
    if (_locks > 0 && --_locks == 0)
        setLocked(false);
}

// Unlocking calls the function that locking stored, so the two must alternate. The count in
// `lockUI` and `unlockUI` sees to that.
void ModalClub::setLocked(bool locked) {
    if (locked)
        _endPause = interactabilityPause();
    else
        _endPause();
    for (const auto &button : {_buttonShop, _clubInfoButton, _currentTournamentButton})
        button->setInteractable(!locked);
}

std::function<void()> ModalClub::beginWait(std::function<void()> onLeave) {
    // `onLeave` runs first, and the screen is looked at only afterwards, since it may be gone by
    // then.
    const auto leaveScreen = [screen = Ref(this), onLeave = std::move(onLeave)] {
        onLeave();
        if (screen)
            screen->leave();
    };
    return Continuation::Make(
        object(), nobody,
        ModalGameWait::Begin(this, "Source.CLUB_WAITS", leaveScreen, ModalStack::Current()->stackSize()));
}

// --- Once the draw area is at rest ---

void ModalClub::movePendingCC() {
    // Without a lifted card the news can come at once. Otherwise it waits for the end of the
    // flight, and the flag keeps a second call from starting another flight meanwhile.
    if (!ABAnimation::PGet(LiftedCards::own)) {
        modalNews();
    } else if (!std::exchange(_takingOverCard, true)) {
        // Hidden while the lifted card stands in for it; `takeOverLiftedCard` shows it again.
        _drawingCard->component<CanvasGroup>()->setAlpha(0);
        after(1, this, [this] { takeOverLiftedCard(); });
    }
    // For a player who has never drawn a card. The check for children keeps a later call, such as
    // after a reload, from adding a second rollout.
    const auto drawn = (*Game::Me())["stats"]->getOrCreate({"cards_drawn"});
    if (drawn->getInt("c") == 0 && _drawRolloutArea->childCount() == 0)
        SharedDrawCardRollout::Make()->object().setParent(_drawRolloutArea, false);
}

void ModalClub::takeOverLiftedCard() {
    Sequence flight = Sequence::make();
    // Looked up anew, as the card may have gone during the second of waiting. The steps below
    // don't depend on it, so the flag and the drawing card are put right either way.
    if (const Object card = ABAnimation::PGet(LiftedCards::own))
        ABAnimation::Anim_SimpleMove(flight, card, _drawingCard, 1.5f)
            .join(rotate(card, _drawingCard->transform().worldAngles(), 0.5f));
    flight.call(this, [this] {
        // Until here `isAtRest` says no, through the wait of one second and the flight of 1.5.
        _takingOverCard = false;
        _drawingCard->component<CanvasGroup>()->setAlpha(1);
        ABAnimation::PDestroy(LiftedCards::own);
        modalNews();
    });
}

// They lie in front of everything, and nobody else would take them away.
void ModalClub::dropLiftedCards() {
    ABAnimation::PDestroy(LiftedCards::own);
    std::ranges::for_each(LiftedCards::friendly, ABAnimation::PDestroy);
}

// A lifted card would fly on over the other screen.
void ModalClub::toBackground() {
    // While this is false, a loaded answer isn't acted on, the end of the week isn't announced,
    // and `isAtRest` says no.
    _inFront = false;
    const auto hide = [](const char *name) {
        if (const Object card = ABAnimation::PGet(name))
            card->setActive(false);
    };
    hide(LiftedCards::own);
    std::ranges::for_each(LiftedCards::friendly, hide);
}

// Shows the club's private text once per change. If the player saw it at 100, a text stamped 100
// stays away and one stamped 101 is shown. An empty text or one without an author doesn't count as
// news.
void ModalClub::modalNews() {
    const auto club = Game::Me()->alliance();
    if (!club || club->descriptionPrivate().empty() || club->descriptionPrivateAuthor() == 0 ||
        Game::Me()->personal()->getInt("alliance_news_seen") >= club->descriptionPrivateTimestamp())
        return;
    // A new member reads the welcome first.
    if (const auto welcome = Scene::first<ModalMessage>())
        return welcome->onClose.listen(this, [this] { modalNews(); });
    ServerBase::AllianceSeenNews(nullptr);
    if (!Scene::first<ModalClubNewsUpdated>())
        ModalClubNewsUpdated::Make();
}

// --- The buttons ---

void ModalClub::tapPlay() {
    // Adds up all the power-ups of the bar. With a limit of 5, owning 2, 2 and 0 makes 4 and
    // brings up the offer, while 5 starts the game.
    int owned = 0;
    for (const auto &powerUp : PowerupCatalogue::barRows())
        owned += PowerupCatalogue::owned(powerUp->id());
    if (owned >= Helpers::settingInt("low_powerup_count"))
        play();
    else
        createLowPowerups();
}

void ModalClub::play() {
    Game::Singleton()->reloadScene("contextPlay");
}

void ModalClub::createLowPowerups() {
    const auto details = ModalPowerUpDetails::Make();
    // The offer only delays the game: play follows whether or not something was bought.
    details->then(this, [this] { play(); });
    ModalStack::Show(details);
}

void ModalClub::tapClubShop() {
    // Off until the shop is done, so that a quick second tap doesn't open another one.
    _buttonShop->setInteractable(false);
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Soft, "club", "club_shop");
    Ref<StackableModal> shop;
    if (Helpers::settingInt("new_shop") == 1)
        shop = ModalShopTabbed::Make(ModalShopTabbed::ClubCash);
    else
        shop = ModalShop::Make(ShopCategory::ClubCash);
    shop->then(this, [this] { _buttonShop->setInteractable(true); });
    ModalStack::Show(shop);
}

void ModalClub::tapMembers() {
    ModalStack::Show(ModalAllianceInfo::Make());
}

void ModalClub::tapViewTournament() {
    ModalStack::Show(ModalAllianceLeaderboard::Make());
}

void ModalClub::tapCollectionHelp() {
    ModalClubEventHelp::Make();
}

void ModalClub::tapStackHelp() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.STACK_HELP"), nullptr, true);
}
