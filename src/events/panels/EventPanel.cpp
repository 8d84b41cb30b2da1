/*
 * Carries an event's panel from waiting for the start, through its run, to its end. StateLoading
 * decides by whether the event is running: if so, eventRuns sets up the common pieces and calls
 * showEvent, which derived panels fill; if not, StateNotStarted counts down and returns to
 * StateLoading. The waiting and running phases share the timer _t, so one must be disposed of
 * before the other takes its place. Texts and pictures come from the theme's row, and what that
 * leaves empty keeps its look from the layout.
 */
#include "events/panels/EventPanel.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "core/reporting/BigData.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/tokens/MarrowenMLLeafCell.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/services/UsageAnalytics.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "events/banners/EventLook.h"
#include "events/panels/ModalEvents.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/downloads/RemoteImageLoader.h"
#include "social/lobby/ModalLobby.h"
#include "ui/dialogs/ModalConfirm.h"

using namespace engine;

REGISTER(EventPanel, MonoStateMachine) {
    // None of these five is required: findPieces looks for those left empty, and the helpers that
    // show text, pictures or time skip a null piece.
    field("_timeLeft", &EventPanel::_timeLeft);
    field("_textButton", &EventPanel::_textButton);
    field("_description", &EventPanel::_description);
    field("_background", &EventPanel::_background);
    field("_promoImage", &EventPanel::_promoImage);
    method("tapPregame", &EventPanel::tapPregame);
    method("tapDevEventJoin", &EventPanel::tapDevEventJoin);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
    state<StateNotStarted>("StateNotStarted");
}

void EventPanel::init(const EventSync::EventRef &e, int theme, std::string eventName, std::string bannerPath,
                      bool hasStarted, bool usingOrnaments) {
    // Must come before bannerPath is moved into _banner below.
    RemoteImageLoader::Preload(bannerPath);
    _eve = e;
    _theme = theme;
    _themeRow = TypeSelect::Select("event_themes", theme);
    _name = std::move(eventName);
    _banner = std::move(bannerPath);
    _started = hasStarted;
    _bannerStyle = EventLook::TitleFont(EventLook::DialogFont, _themeRow);
    _hasBannerOrnaments = usingOrnaments;
    // Comes last, since it already asks _eve whether the event has a join.
    findPieces();
}

void EventPanel::findPieces() {
    const auto find = [this]<class T>(Ref<T> &piece, std::string_view path) {
        // A piece that is already set is kept; the path serves just for the empty ones. A path
        // that leads nowhere leaves the piece null.
        if (const Object found = object().child(path); found && !piece)
            piece = found->component<T>();
    };
    find(_background, "background");
    find(_promoImage, "StateLoaded/promoImage");
    find(_timeLeft, "StateLoaded/timeLeft/time");
    find(_textButton, "StateLoaded/buttons/play/label");
    find(_description, "StateLoaded/card/description");
    find(_waitingPromo, "StateNotStarted/waitingPromo");
    find(_eventTitle, "StateNotStarted/card/eventTitle");
    find(_descNS, "StateNotStarted/card/description");
    find(_startTime, "StateNotStarted/card/startTime/time");
    _startsIn = object().child("StateNotStarted/card/startsIn");

    _devJoinButton = object().child("devJoin");
    if (!_devJoinButton)
        return;
    // Shown to developers alone, and just for events without a join of their own.
    _devJoinButton->setActive(!_eve->hasJoin() && Game::Me()->isDev());
    listen(_devJoinButton->component<Button>()->click, [this] { tapDevEventJoin(); });
}

void EventPanel::close() {
    if (_t)
        _t->dispose();
}

// --- Before the start ---

void EventPanel::StateLoading::enter(const ValueMap &) {
    // Asks the event rather than the clock, so the start time alone does not open the panel.
    if (_m->_eve->running())
        return _m->eventRuns();
    _m->showWaiting();
    toState<StateNotStarted>();
}

void EventPanel::showWaiting() {
    showThemeText(_eventTitle, "event_title");
    showThemeText(_descNS, "description");
    showThemePicture(_waitingPromo, "promo_image");
    showThemePicture(_background, "background");
}

// The server confirms a start within a minute. A panel that is first shown after its event's end comes here, too.
void EventPanel::showTimeToStart() {
    // Being due doesn't mean running: until the event runs, the text says that it starts now, or
    // that it has ended if its end has passed.
    const bool isDue = ServerTime::Now() >= _eve->startTime();
    if (_startsIn)
        _startsIn->setActive(!isDue);
    if (!isDue)
        showTimeUntil(_startTime, _eve->startTime());
    else if (_startTime)
        _startTime->setKey(_eve->endedAgo() > 0 ? "COUNTDOWN_ENDED" : "EVENT_STARTS_NOW");
}

void EventPanel::StateNotStarted::enter(const ValueMap &) {
    EventPanel &panel = *_m;
    panel.showTimeToStart();
    panel._t = TickingTimer::Make(&panel, 1, [&panel] {
        panel.showTimeToStart();
        if (ServerTime::Now() < panel._eve->startTime())
            return;
        // Disposed of before the change of state, because StateLoading puts a new timer into _t,
        // and a later dispose would stop that one. If the event still isn't running, StateLoading
        // comes straight back here, so the check repeats with the ticks until it is.
        panel._t->dispose();
        panel.toState<StateLoading>();
    });
}

// --- While it runs ---

void EventPanel::eventRuns() {
    // Called before anything of the running view is set up.
    if (_eventStartCallback)
        _eventStartCallback();
    showRunning();
}

void EventPanel::showRunning() {
    // The common pieces come first and showEvent last, so that a derived panel can replace what
    // the theme has set, such as the promo picture.
    setupPanel();
    toState<StateLoaded>();
    showEvent();
}

void EventPanel::setupPanel() {
    showTimeUntil(_timeLeft, _eve->endTime());
    _t = TickingTimer::Make(this, 1, [this] { updateTimer(); });
    showThemePicture(_background, "background");
    showThemePicture(_promoImage, "promo_image");
    showThemeText(_description, "description");
    showThemeText(_textButton, "button_text");
}

void EventPanel::updateTimer() {
    showTimeUntil(_timeLeft, _eve->endTime());
    // Until the second second after the end the text stays at zero, as showTimeUntil doesn't go
    // below it. Then the timer stops, and so the end callback is not repeated by later ticks.
    if (_eve->endedAgo() < 2)
        return;
    _t->dispose();
    if (_eventEndCallback)
        _eventEndCallback();
}

void EventPanel::showThemeText(const Ref<Text> &text, std::string_view column) const {
    // A null text, a missing theme row or an empty column leaves things as they are.
    if (const std::string words = _themeRow ? _themeRow->getString(column) : ""; text && !words.empty())
        text->setText(words);
}

void EventPanel::showThemePicture(const Ref<Image> &image, std::string_view column) const {
    if (const std::string source = _themeRow ? _themeRow->getString(column) : ""; image && !source.empty())
        Helpers::SetContent(image, source);
}

void EventPanel::showTimeUntil(const Ref<Text> &text, int moment) {
    // A moment already past counts as 0: with the moment at 100 and the time at 130, the
    // difference of -30 is raised to 0.
    if (text)
        text->setText(Helpers::TimeToHuman(std::max(0, moment - ServerTime::Now()), 2, true));
}

bool EventPanel::mayJoinClub() {
    const auto condition = Helpers::settingMML("alliance_join_req_ml");
    // Without a condition in the settings, anyone may join.
    return !condition || condition->canAfford();
}

std::string EventPanel::clubAdvice() {
    const std::string hasNone = LocalizationLoader::GetLocalized("Source.NOT_IN_CLUB_FOR_EVENT") + " ";
    // Looks for the first unmet leaf about wins and names its target: a condition of 20 wins puts
    // 20 into the text. If something else is unmet, or there is no condition, the general warning
    // follows instead.
    for (const auto &token : Helpers::TokensOf(Helpers::settingMML("alliance_join_req_ml")))
        if (const auto cell = std::dynamic_pointer_cast<MarrowenMLLeafCell>(token);
            cell && cell->rowSet() == "stats" && cell->rowKey() == "wins" && !cell->canAfford())
            return hasNone +
                   LocalizationLoader::GetLocalized("Source.CLUBS_OPEN_AFTER", {Helpers::Grouped(cell->target())});
    return hasNone + LocalizationLoader::GetLocalized("Source.CLUB_EVENT_WARNING");
}

// --- What the player does ---

void EventPanel::tapPregame() {
    Helpers::BigDataLog(BigData::Log_type::Client, "EventInteract", "");
    // The dialogs close whether or not there is a lobby in the scene; just the tap on play depends
    // on it.
    ModalEvents::CloseOpen();
    if (const auto lobby = Scene::first<ModalLobby>())
        lobby->tapPlay();
}

void EventPanel::tapDevEventJoin() {
    // The id is taken now, while the request goes out after the player has confirmed. The answer
    // is bound to the panel's handle, since the panel may close in between.
    const auto join = [panel = Ref(this), id = _eve->id()] {
        ServerBase::EventJoin(
            id, {panel.handle(), [panel](const ServerRequest::Ref &request) { panel->serverRefresh(*request); }});
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.EVENT_DEV_JOIN_CONFIRM"), nullptr, join, nullptr,
                       LocalizationLoader::GetLocalized("Source.EVENT_DEV_JOIN"),
                       LocalizationLoader::GetLocalized("Source.EVENT_DEV_STAY_OUT"));
}

void EventPanel::reportPrizeClaim(int rewardLevel) const {
    const auto theme = TypeSelect::Select("event_themes", _eve->theme());
    // "event_type" carries the theme's title, not the number of the type, and is empty when the
    // theme has no row.
    Service<UsageAnalytics>::get().log(
        "event_reward_claim",
        {{"event_type", theme ? theme->getString("event_title") : ""}, {"reward_tier", rewardLevel}});
}
