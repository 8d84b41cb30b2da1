/*
 * Runs the tournament screen as a cycle: the list loader starts the loading state, which gathers
 * two answers and hands them on to the active state, and that fills the leaders and the tier and
 * counts the time down. When the tournament stops running, the cycle begins again from today.
 * Browsing to other days stays within the active state and replaces the leaders alone. Both ways
 * of loading share the request and the display of leaders, and the offset that says which
 * tournament is asked for.
 */
#include "progression/tournaments/ModalTournamentInfo.h"

#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"
#include "progression/tournaments/ModalTournamentTiers.h"
#include "progression/tournaments/TierStanding.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

constexpr int leadersShown = 25;
constexpr int noTournament = -1;
constexpr float secondsWithoutInertia = 1.3f; // while the screen comes forward again

} // namespace

// Waits for the leaders and for the player's tier, which come in either order.
struct ModalTournamentInfo::StateLoading : ParentState<ModalTournamentInfo> {
    void enter(const ValueMap &) override {
        _m->askForLeaders(*this, [this](const Value &answer) { got("leaders", answer); });
        Game::Me()->tierInfo(
            whileIn(*this, [this](const ServerRequest::Ref &request) { got("tierInfo", request->parsed()); }));
    }
    // The count is 2 from the start instead of rising with each request, so the first answer can't
    // end the loading early, however soon it comes. Failed answers count as well; the active state
    // sorts them out.
    void got(std::string_view name, const Value &answer) {
        _answers.set(name, answer);
        if (--_threads == 0)
            toState<StateActive>(_answers);
    }

    int _threads = 2;
    ValueMap _answers;
};

struct ModalTournamentInfo::StateActive : ParentState<ModalTournamentInfo> {
    void enter(const ValueMap &answers) override {
        _m->showLeaders(answers["leaders"]);
        stateDispatcher()->dispatch(_m->describe(TierStanding(answers["tierInfo"]["result"])));
        _tournament = EventSync::Current(EventType::SoloTournament);
        // Fills the countdown on entering, so that it doesn't show an old text until the next
        // frame.
        onFrame();
    }
    void onFrame() override {
        // Without a tournament the screen stays as it is and shows a time of 0. Loading again in
        // that case would come back here and load without end.
        if (_tournament && !_tournament->running())
            return _m->loadToday();
        _m->_tournamentTimeLeft->setText(Helpers::TimeToHuman(_tournament ? _tournament->timeLeft() : 0, 2, true));
    }

    EventSync::EventRef _tournament;
};

REGISTER(ModalTournamentInfo, StackableModal) {
    field("_nextTierContainer", &ModalTournamentInfo::_nextTierContainer).required();
    field("_tournamentTimeLeft", &ModalTournamentInfo::_tournamentTimeLeft).required();
    field("_leaderGrid", &ModalTournamentInfo::_leaderGrid).required();
    field("_tierIcon", &ModalTournamentInfo::_tierIcon).required();
    field("_buttonLeft", &ModalTournamentInfo::_buttonLeft).required();
    field("_buttonRight", &ModalTournamentInfo::_buttonRight).required();
    field("_currentText", &ModalTournamentInfo::_currentText).required();
    field("_leaderTray", &ModalTournamentInfo::_leaderTray).required();
    method("Make", &ModalTournamentInfo::Make);
    method("tapPrizes", &ModalTournamentInfo::tapPrizes);
    method("tapWeekChange", &ModalTournamentInfo::tapWeekChange);
    state<StateLoading>("StateLoading");
    state<StateActive>("StateActive");
    state<StateBackground>("StateBackground");
    state<StateNotMaxTier>("StateNotMaxTier");
    state<StateMaxTier>("StateMaxTier");
}

Ref<ModalTournamentInfo> ModalTournamentInfo::Make() {
    const auto screen = open<ModalTournamentInfo>("modal/modalTournamentInfo");
    if (screen)
        screen->loadToday();
    return screen;
}

void ModalTournamentInfo::loadToday() {
    _tounryOffset = 0;
    leaderList().load([this] { toState<StateLoading>(); });
}

void ModalTournamentInfo::toBackground() {
    StackableModal::toBackground();
    object().componentBelow<PolishingTransition>()->playExit();
}

void ModalTournamentInfo::toTop() {
    StackableModal::toTop();
    object().componentBelow<PolishingTransition>()->playEnter();
}

void ModalTournamentInfo::tapPrizes() {
    const auto tiers = ModalTournamentTiers::Make();
    _leaderTray->setInertia(false);
    // The pause begins as soon as this callback is built, before the tiers are shown, and the
    // callback carries the means to end it. Once the tiers are done the screen takes input again
    // at once, but the scrolling gets its inertia back only 1.3 seconds later.
    tiers->then(this, [this, resume = interactabilityPause()] {
        resume();
        after(secondsWithoutInertia, this, [this] { _leaderTray->setInertia(true); });
    });
    ModalStack::Show(tiers);
}

// --- The leaders ---

ListLoader &ModalTournamentInfo::leaderList() const {
    return *_leaderGrid->object().component<ListLoader>();
}

void ModalTournamentInfo::tapWeekChange(int increment) {
    // From today, an increment of 1 makes the offset 1 and asks for the tournament before; -1 then
    // leads back to 0. The state isn't left, so the countdown goes on and the tier isn't asked for
    // again.
    _tounryOffset += increment;
    if (isIn<StateActive>())
        leaderList().load([this] { askForLeaders(*state(), [this](const Value &answer) { showLeaders(answer); }); });
}

void ModalTournamentInfo::askForLeaders(MonoState &asker, std::function<void(const Value &)> gotLeaders) {
    // Both buttons stay off until `showHistory` sets them from the answer. Otherwise further taps
    // could send requests whose answers overtake each other.
    _buttonLeft->setInteractable(false);
    _buttonRight->setInteractable(false);
    const auto answered =
        whileIn(asker, [gotLeaders](const ServerRequest::Ref &request) { gotLeaders(request->parsed()); });
    ServerBase::EventLeadersByType(EventType::SoloTournament, answered, _tounryOffset, leadersShown, true, false);
}

void ModalTournamentInfo::showLeaders(const Value &answer) {
    // Comes before the check for failure, because the buttons were switched off for the request
    // and must be set again in either case.
    showHistory(answer);
    // An empty list of scores is still an answer and shows no leaders; only a missing list counts
    // as a failure.
    if (!answer["scores"].isList())
        return leaderList().failed();
    MonoTray &list = leaderList().loaded();
    list.fillWith(answer["scores"].list());
    // Adds the player's own row below the leaders when the answer says that the player isn't among
    // them, so that nobody is listed twice.
    if (convert::toInt32(answer["in_top"]) == 0 && answer["me"].isMap())
        list.addDefaultChicklet(answer["me"].map());
}

// After a failure the way back to today stays open.
void ModalTournamentInfo::showHistory(const Value &answer) {
    const bool failed = !answer["scores"].isList();
    // A failed answer has no "next_event_id", so the offset decides instead. After a failure at
    // offset 3, the left button is off, the right one on and the caption empty; at offset 0 both
    // are off and the caption is that of today.
    const bool today = failed ? _tounryOffset == 0 : convert::toInt32(answer["next_event_id"]) == noTournament;
    _buttonLeft->setInteractable(!failed && convert::toInt32(answer["prev_event_id"]) != noTournament);
    _buttonRight->setInteractable(!today);
    if (today)
        _currentText->setKey("Source.TODAYS_RANKS");
    else
        _currentText->setText(failed ? ""
                                     : Helpers::DateToHuman(convert::toDouble(answer["endTime"]),
                                                            LocalizationLoader::GetLocalized("Source.SHORT_DATE")));
}

// --- The player's tier ---

TieInDataSource ModalTournamentInfo::describe(const TierStanding &standing) {
    const auto &current = standing.current();
    const auto &next = standing.next();
    _tierIcon->setActive(current.has_value());
    // With neither, the server hasn't told: that is not the highest tier.
    _nextTierContainer->object().setActive(current || next);
    // The container has a state machine of its own, apart from this screen's states. With neither
    // tier it also gets the state for the highest, but is hidden by then.
    if (next)
        _nextTierContainer->toState<StateNotMaxTier>();
    else
        _nextTierContainer->toState<StateMaxTier>();

    const std::string image = current ? current->sprite() : "";
    const std::string nextName = next ? next->name() : "";
    const std::string pointsNeeded = next ? Helpers::Grouped(standing.pointsNeeded()) : "";
    // Stands in where no next tier exists, so that the image still has a sprite: that of the tier
    // with the id 1. "nextTierImageEnabled" is false in that case, and also when the next tier has
    // no row in the table.
    const TierStanding::Tier highest{.id = 1};
    return ValueMap{{"currentTierName", current ? current->name() : Translations::words("Source.TOURNAMENT_NO_TIER")},
                    {"currentTierImage", image},
                    {"currentTierImageMask", image},
                    {"hasNoTier", !current},
                    {"tournamentRank", Helpers::Grouped(standing.rank())},
                    {"tournamentScore", Helpers::Grouped(standing.score())},
                    {"tierProgress", standing.progress()},
                    {"nextTierImage", next.value_or(highest).sprite()},
                    {"nextTierImageEnabled", next && next->type()},
                    {"nextTierName", nextName},
                    {"pointsNeeded", pointsNeeded},
                    {"goal", LocalizationLoader::GetLocalized("Source.POINTS_TO_TIER", {pointsNeeded, nextName})}};
}
