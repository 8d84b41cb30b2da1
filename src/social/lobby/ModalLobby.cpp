/*
 * Puts the player's picture and card back on the lobby screen and leads taps on to other screens
 * or into a game. `make()` fills these values, subscribes to changes of them and picks the clean
 * or the full form; only the full form loads the tournament's board. That board is a state machine
 * of its own, `_tournamentInfo`: its loading state asks for the standing, and its loaded state
 * shows it and loads again once the current tournament is another. The countdown gets its text
 * from `onFrame()` during a tournament and from the loaded state after it, both through
 * `showTimeLeft()`.
 */
#include "social/lobby/ModalLobby.h"

#include "clubs/chat/ChatInvoker.h"
#include "clubs/lobby/SharedLobbyClub.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "core/creation/PlayerPicture.h"
#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "events/panels/ModalEvents.h"
#include "events/schedule/EventSync.h"
#include "progression/tournaments/ModalTournamentInfo.h"
#include "progression/tournaments/TierStanding.h"
#include "server/downloads/RemoteImageLoader.h"
#include "server/requests/ServerRequest.h"
#include "shop/cardbacks/CardBack.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

struct ModalLobby::ParentStateTournamentInfo : MonoState {
    // A tutorial may have lifted the tournament's board out of the lobby to point at it.
    void enter(const ValueMap &) override { _m = Scene::first<ModalLobby>(); }

    Ref<ModalLobby> _m;
};

struct ModalLobby::StateTournamentLoaded : ParentStateTournamentInfo {
    void enter(const ValueMap &parameters) override {
        // The base has to run first, because it sets the `_m` used below.
        ParentStateTournamentInfo::enter(parameters);
        _m->showStanding(TierStanding(parameters["obj"]["result"]));
        // Null when no tournament runs. `onFrame()` then finds null equal to null and stays here
        // until one appears.
        _tournament = EventSync::Current(EventType::SoloTournament);
    }
    void onFrame() override;

    EventSync::EventRef _tournament; // whose standing is shown
};

struct ModalLobby::StateTournamentLoading : ParentStateTournamentInfo {
    void enter(const ValueMap &parameters) override {
        ParentStateTournamentInfo::enter(parameters);
        // The callback works on the state itself through `this`, hence the `whileIn` tied to it.
        Game::Me()->tierInfo(whileIn(*this, [this](const ServerRequest::Ref &request) {
            toState<StateTournamentLoaded>({{"obj", request->parsed()}});
        }));
    }
};

// While a tournament runs, the lobby itself counts down. A phone may wake up here, days after its end, and the game
// hears of the next one only a while after the last has ended.
void ModalLobby::StateTournamentLoaded::onFrame() {
    const auto sync = Game::Context<EventSync>();
    const auto present = sync ? sync->findCurrentEvent(EventType::SoloTournament) : nullptr;
    // The lobby's `onFrame()` leaves the text alone without a tournament, so the last seconds
    // shown would stay there.
    if (sync && !present)
        _m->showTimeLeft(0);
    // When tournament A ends, null differs from A and the board loads once more. The new loaded
    // state remembers null, so it doesn't load on every frame, and loads again when B begins.
    if (sync && present != _tournament) {
        sync->updateEvents();
        toState<StateTournamentLoading>();
    }
}

REGISTER(ModalLobby, StackableModal) {
    field("_newCardBackArea", &ModalLobby::_newCardBackArea).required();
    field("_clubPlace", &ModalLobby::_clubPlace).required();
    field("_tierProgress", &ModalLobby::_tierProgress).required();
    field("_tournamentInfo", &ModalLobby::_tournamentInfo).required();
    field("_tierEmblem", &ModalLobby::_tierEmblem).required();
    field("_tierEmblemMask", &ModalLobby::_tierEmblemMask).required();
    field("_tournamentTimeLeft", &ModalLobby::_tournamentTimeLeft).required();
    // The card back and the avatar may be absent from a template, so `updateMyValues()` checks
    // both before use.
    field("_cardBack", &ModalLobby::_cardBack);
    field("_avatar", &ModalLobby::_avatar);
    field("_playButton", &ModalLobby::_playButton).required();
    method("Make", &ModalLobby::Make);
    method("tapPlay", &ModalLobby::tapPlay);
    method("tapCardBack", &ModalLobby::tapCardBack);
    method("tapAvatar", &ModalLobby::tapAvatar);
    method("tapEvents", &ModalLobby::tapEvents);
    method("tapTierProgressArea", &ModalLobby::tapTierProgressArea);
    state<StateActive>("StateActive");
    state<StateClean>("StateClean");
    state<StateBackground>("StateBackground");
    // Entered on `_tournamentInfo`, so the board can load again while the lobby keeps its own
    // state.
    state<StateTournamentLoading>("StateTournamentLoading");
    state<StateTournamentLoaded>("StateTournamentLoaded");
}

Ref<StackableModal> ModalLobby::Make(const std::string &templatePath) {
    const auto styled = templatePath.empty() ? nullptr : Helpers::create<ModalLobby>(templatePath);
    return (styled ? styled : Helpers::create<ModalLobby>("modal/modalLobby"))->make();
}

Ref<StackableModal> ModalLobby::make() {
    updateMyValues();
    // The call above gives the first values, and this one follows later updates of the "users"
    // rows until `close()` ends it.
    _myChanges = Game::Me()->getRowSet("users")->onUpdate.add(this, [this](const auto &) { updateMyValues(); });
    setNewCardBackIndicator();
    if (Helpers::settingInt("clean_lobby") == 1) {
        toState<StateClean>();
        // The button names the next level: after 12 games won it says 13.
        _playButton->setText(LocalizationLoader::GetLocalized("Source.PLAY_LEVEL", {Helpers::GamesWon() + 1}));
    } else {
        // The state comes before `loadStanding()`, which does nothing outside `StateActive`.
        toState<StateActive>();
        loadStanding();
        SharedLobbyClub::Make()->object().setParent(_clubPlace, false);
    }
    return StackableModal::make();
}

void ModalLobby::close() {
    _myChanges.end();
    StackableModal::close();
}

void ModalLobby::updateMyValues() {
    // Without a card back for the player, the image stays as it is.
    if (const auto cardBack = Game::Me()->cardBack(); cardBack && _cardBack)
        Helpers::CreateImageSprite(_cardBack, cardBack->getString("sprite"));
    if (_avatar)
        RemoteImageLoader::LoadImage(_avatar, Helpers::imageURL(Game::Me()));
}

// One active card back that is new is enough for the mark. If the table is missing, the mark is
// hidden.
void ModalLobby::setNewCardBackIndicator() {
    const auto cardBacks = TypeSelect::Select("card_backs");
    const auto isNew = [](const auto &row) { return row->getInt("active") == 1 && CardBack(row).isNew(); };
    _newCardBackArea->setActive(cardBacks && std::ranges::any_of(cardBacks->rows(), isNew));
}

void ModalLobby::loadStanding() {
    if (isIn<StateActive>())
        _tournamentInfo->toState<StateTournamentLoading>();
}

// Without a current tier the emblem's name is empty: the emblem is hidden, and no sprite is looked
// up. The bar is filled either way, as a share of 1.
void ModalLobby::showStanding(const TierStanding &standing) {
    fill(_tierProgress, standing.progress(), 1);
    const std::string emblem = standing.current() ? standing.current()->sprite() : "";
    _tierEmblem->object().setActive(!emblem.empty());
    if (emblem.empty())
        return;
    Helpers::spriteFromBundleAtlas(_tierEmblem, emblem);
    Helpers::spriteFromBundleAtlas(_tierEmblemMask, emblem);
}

void ModalLobby::onFrame() {
    StackableModal::onFrame();
    if (const auto tournament = EventSync::Current(EventType::SoloTournament))
        showTimeLeft(tournament->timeLeft());
}

// Called on every frame, but sets the text only when the number changes: 90, 90, 89 sets it twice.
// The field starts at -1, so that even a first 0 is written.
void ModalLobby::showTimeLeft(int seconds) {
    if (std::exchange(_shownSeconds, seconds) != seconds)
        _tournamentTimeLeft->setText(Helpers::TimeToHuman(seconds, 2, true));
}

void ModalLobby::tapPlay() {
    // A second tap while the hook runs is dropped here, so the hook can't start twice.
    if (std::exchange(_starting, true))
        return;
    // The pause of taps begins before the hook runs, since it is made for the capture. If all
    // resume, neither the pause nor `_starting` is undone, as the scene is replaced; after a halt
    // both are, and the player can tap again.
    hookBeforePlay.run([this, resumeTaps = interactabilityPause()](bool allResumed) {
        if (allResumed) {
            ChatInvoker::hideChat();
            return Game::Singleton()->reloadScene("contextPlay");
        }
        _starting = false;
        if (resumeTaps)
            resumeTaps();
    });
}

void ModalLobby::tapCardBack() {
    // The mark goes out at the tap, whatever the player then looks at; only `make()` works it out
    // afresh.
    _newCardBackArea->setActive(false);
    ModalStack::Show(makeScreen("ModalCardBacks"));
}

void ModalLobby::tapAvatar() {
    ModalStack::Show(makeScreen("ModalPlayerCard", {Game::Me()->id(), false, false}));
}

void ModalLobby::tapEvents() {
    ModalEvents::Make(0);
}

void ModalLobby::tapTierProgressArea() {
    ModalStack::Show(ModalTournamentInfo::Make());
}

// A template without a `PolishingTransition` simply changes place without animation, here and in
// `toBackground()`.
void ModalLobby::toTop() {
    if (const auto transition = object().componentBelow<PolishingTransition>())
        transition->playEnter();
}

void ModalLobby::toBackground() {
    if (const auto transition = object().componentBelow<PolishingTransition>())
        transition->playExit();
}
