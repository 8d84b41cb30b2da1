/*
 * Runs a seasonal calendar dialog in three states: a start screen, the calendar and the finished
 * tree. `Make` opens it for the current event, and `make` picks the state from the player's
 * progress. The calendar state has one page of cells that the tabs share, refilled by `flipPage`.
 * Decisions about pages, buttons and rewards go through `calendar()`, which combines the stored
 * progress with `_currentDayOfEvent` and `_collectedToday`, so `readDay` must set those two before
 * the calendar is drawn. `configureDecorate` runs after taps, new days and payouts, and moves to
 * the final state once the calendar is over.
 */
#include "events/seasonal/ModalChristmasEvent.h"

#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "core/states/WhileIn.h"
#include "core/time/ServerTime.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/draw/Sprite.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/seasonal/AdventCalendar.h"
#include "events/seasonal/ChickletAdventItem.h"
#include "events/seasonal/SharedChristmasTree.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/controls/TabControl.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

struct ModalChristmasEvent::StateCalendar : ParentState<ModalChristmasEvent> {
    void enter(const ValueMap &) override {
        // `readDay` comes first because the steps below ask `calendar()`, which uses the day and
        // the flag it sets. `configureDecorate` comes last because it may leave for StateDone.
        _m->readDay();
        setUpCalendar();
        setUpTabs();
        _m->setUpRewards();
        _m->configureDecorate();
    }

    // The item comes with the day's first request. If midnight has passed since the last one, this sends it.
    void onFrame() override {
        const int today = _m->today();
        // A day is settled once its item is in, or if the player has to catch up. Opened on day 4,
        // the dialog sees `today()` turn to 5 at midnight and sends one request; `_askedOnDay`
        // then holds 5, so later frames of that day send nothing, even if no item comes.
        const bool isUpToDate =
            today == _m->_currentDayOfEvent && (_m->_collectedToday || _m->calendar().needCatchup());
        if (!isUpToDate && std::exchange(_askedOnDay, today) != today)
            ServerBase::Null{whileIn(*this, [this](const auto &) { showNewDay(); })};
    }

    void showNewDay() {
        _m->readDay();
        _m->openEntryPage();
        _m->setUpRewards();
        _m->configureDecorate();
    }

    void setUpCalendar() {
        // Only one page of cells is made, since the tabs share them. `_chickletAdventItems` has to
        // be complete before `flipPage` fills the cells in.
        for (int day = 0; day < _m->_daysPerTab; ++day) {
            const auto cell = _m->_calendarGrid->addDefaultChicklet()->component<ChickletAdventItem>();
            _m->_chickletAdventItems.push_back(cell);
            cell->onTapped.listen(this, [this] { _m->configureDecorate(); });
            cell->onTapped.listen(this, [this] { setItemNextState(); });
        }
        _m->flipPage(_m->calendar().entryPage());
    }

    void setUpTabs() {
        std::vector<ValueMap> tabs;
        for (const char *name : {"Source.ADVENT_LIGHTS", "Source.ADVENT_BALLS", "Source.ADVENT_DECOR"}) {
            // `tabs.size()` is read before the push, so the first tab gets picture 0 and id 0, in
            // step with its name. One picture serves both looks.
            const Ref<engine::Object> picture = _m->_tabSprites.at(tabs.size());
            tabs.push_back({{"id", int(tabs.size())},
                            {"name", LocalizationLoader::GetLocalized(name)},
                            {"activeItemSprite", picture},
                            {"inactiveItemSprite", picture},
                            {"modalChristmasEvent", Ref<engine::Object>(&object())}});
        }
        _m->_tabControl->desiredId = _m->calendar().entryPage();
        _m->_tabControl->fillWith(tabs);
        _m->_tabControl->onTabSelected.listen(this, [this](int id) { _m->flipPage(id); });
    }

    void setItemNextState() {
        // `next` is the place on its page of the day after the shown one. With 8 days per tab, day
        // 10 gives 10 % 8 + 1 = 3; day 15 gives 8, which is past the end of the page, so no cell
        // is marked.
        if (const int next = _m->_currentDayOfEvent % _m->_daysPerTab + 1; next < _m->_daysPerTab)
            _m->_chickletAdventItems[std::size_t(next)]->toStateByName("StateNext");
    }

    int _askedOnDay = -1;
};

struct ModalChristmasEvent::StateDone : ParentState<ModalChristmasEvent> {
    // Who accepts the invitation of the last day after midnight comes here, too.
    void enter(const ValueMap &) override {
        // One decorated stage is enough for the thanks. Without any, the return below leaves the
        // title and the tree as they are.
        const bool hasDecorated = _m->progress().level() > 0;
        _m->_thanks->setActive(hasDecorated);
        _m->_missed->setActive(!hasDecorated);
        if (!hasDecorated)
            return;
        _m->_titleText->setKey("ADVENT_TREE_READY");
        _m->_tree->setLevel(_m->_numberOfTabs);
    }
};

REGISTER(ModalChristmasEvent, MonoModal) {
    field("_tabControl", &ModalChristmasEvent::_tabControl).required();
    field("_calendarGrid", &ModalChristmasEvent::_calendarGrid).required();
    field("_tabGrid", &ModalChristmasEvent::_tabGrid);
    field("_daysPerTab", &ModalChristmasEvent::_daysPerTab);
    field("_numberOfTabs", &ModalChristmasEvent::_numberOfTabs);
    field("_month", &ModalChristmasEvent::_month);
    field("_ballSprites", &ModalChristmasEvent::_ballSprites);
    field("_lightSprites", &ModalChristmasEvent::_lightSprites);
    field("_decorSprites", &ModalChristmasEvent::_decorSprites);
    field("_tabSprites", &ModalChristmasEvent::_tabSprites);
    field("_descriptionBox", &ModalChristmasEvent::_descriptionBox).required();
    field("_decorateButton", &ModalChristmasEvent::_decorateButton).required();
    field("_devJoin", &ModalChristmasEvent::_devJoin).required();
    field("_titleText", &ModalChristmasEvent::_titleText).required();
    field("_descriptionText", &ModalChristmasEvent::_descriptionText).required();
    field("_fakeDecorateButton", &ModalChristmasEvent::_fakeDecorateButton).required();
    field("_defaultDescription", &ModalChristmasEvent::_defaultDescription);
    field("_collectedDescription", &ModalChristmasEvent::_collectedDescription);
    field("_treeArea", &ModalChristmasEvent::_treeArea).required();
    field("_thanks", &ModalChristmasEvent::_thanks).required();
    field("_missed", &ModalChristmasEvent::_missed).required();
    method("tapStartDecorating", &ModalChristmasEvent::tapStartDecorating);
    method("tapDecorateButton", &ModalChristmasEvent::tapDecorateButton);
    method("tapFakeDecorateButton", &ModalChristmasEvent::tapFakeDecorateButton);
    method("tapDevJoin", &ModalChristmasEvent::tapDevJoin);
    state<StatePromo>("StatePromo");
    state<StateCalendar>("StateCalendar");
    state<StateDone>("StateDone");
}

Ref<ModalChristmasEvent> ModalChristmasEvent::Make() {
    const auto event = EventSync::Current(EventType::SeasonalCalendar);
    // The event is tested first, so no dialog opens without one; `make` is skipped if opening
    // gives null.
    const auto modal = event ? open<ModalChristmasEvent>("modal/modalChristmasEvent", TieInDataSource()) : nullptr;
    if (modal)
        modal->make(event);
    return modal;
}

void ModalChristmasEvent::make(const EventSync::EventRef &event) {
    _christmasEvent = event;
    _devJoin->setActive(Game::Me()->isDev());

    // The tree has to exist before a state is entered, since StateCalendar and StateDone set its
    // level.
    _tree = SharedChristmasTree::Make();
    _tree->object().setParent(_treeArea, false);
    _tree->object().transform().setOffsets({0, 0}, {0, 0});

    // Tested first, so that an ended calendar shows its final screen even though the start screen
    // has been seen, too.
    if (progress().hasEnded())
        toState<StateDone>();
    else if (progress().hasSeenPromo())
        toState<StateCalendar>();
    else
        toState<StatePromo>();
}

// --- Where the player stands ---

int ModalChristmasEvent::today() const {
    // A developer's day comes from `force_eventday` unless `natural_eventday` is 1; other players
    // get the day by server time.
    if (const auto me = Game::Me(); me->isDev() && me->getInt("natural_eventday") != 1)
        return me->getInt("force_eventday");
    return calendar().dayAt(ServerTime::Now());
}

void ModalChristmasEvent::readDay() {
    _currentDayOfEvent = today();
    // Cleared here, because `readCollected` can only set the flag. `configureDecorate` calls that
    // method alone, so it can't take back an item already counted.
    _collectedToday = false;
    readCollected();
}

// An item that has come stays, also when midnight passes over the open dialog.
void ModalChristmasEvent::readCollected() {
    // A missing claim time counts as 0, which is long past, so the flag stays as it was.
    if (ServerTime::Now() < progress().nextClaimTime().value_or(0))
        _collectedToday = true;
}

AdventCalendar ModalChristmasEvent::calendar() const {
    // Built anew at each call, so a result kept in a variable doesn't follow later changes of the
    // day or the flag.
    AdventCalendar calendar = progress().calendar(_christmasEvent->startTime());
    calendar.daysPerWeek = _daysPerTab;
    calendar.weeks = _numberOfTabs;
    calendar.today = _currentDayOfEvent;
    calendar.collectedToday = _collectedToday;
    return calendar;
}

// --- The calendar ---

void ModalChristmasEvent::openEntryPage() {
    _tabControl->selectById(calendar().entryPage());
    flipPage(calendar().entryPage()); // also when it is the same tab
}

void ModalChristmasEvent::flipPage(int tabId) {
    const Sprites &pictures = tabId == 0 ? _lightSprites : tabId == 1 ? _ballSprites : _decorSprites;
    const std::string month = LocalizationLoader::GetLocalized(_month);
    for (std::size_t place = 0; place < _chickletAdventItems.size(); ++place) {
        ChickletAdventItem &cell = *_chickletAdventItems[place];
        // On tab 1 with 8 days per tab, place 2 is day 8 + 2 = 10, labelled 11 because days count
        // from 0. A place without a picture keeps the image it had.
        const int day = tabId * _daysPerTab + int(place);
        cell.setName(month, day + 1);
        if (place < pictures.size())
            cell.setImage(pictures[place]);
        cell.toStateByName(calendar().stateOfDay(day));
    }
    configureDescriptionBox(tabId);
}

void ModalChristmasEvent::configureDescriptionBox(int tabId) {
    const bool isOver = calendar().isPageOver(tabId);
    _fakeDecorateButton->setActive(!isOver);
    _descriptionText->setKey(isOver ? _collectedDescription : _defaultDescription);
}

void ModalChristmasEvent::configureDecorate() {
    // Read again before the calendar is built, because an item may have come since `readDay`. The
    // description box and the button take turns, by the same test.
    readCollected();
    const AdventCalendar standing = calendar();
    if (standing.isOver()) {
        toState<StateDone>();
        return;
    }
    _descriptionBox->setActive(!standing.mayDecorate());
    _decorateButton->setActive(standing.mayDecorate());
    _tree->setLevel(standing.treeLevel());
}

void ModalChristmasEvent::setUpRewards() {
    const AdventCalendar standing = calendar();
    // The first row that fits both the iteration and the number of items is dispatched. If none
    // fits, nothing is, and the rewards shown before stay.
    for (const auto &row : *TypeSelect::Select("advent_payouts"))
        if (row->getInt("iteration") == standing.iteration && row->getInt("level") == standing.itemsToReward()) {
            TieInDataSource data;
            data.set("rewards", row->getMML("payout"));
            processAndDispatch(data);
            return;
        }
}

bool ModalChristmasEvent::isDecorateActive() const {
    // Reads the button itself, so the answer is as old as the last `configureDecorate`.
    return _decorateButton->isActive();
}

// --- Buttons ---

void ModalChristmasEvent::tapStartDecorating() {
    // Runs only on success, so a refused start leaves the start screen in place.
    const auto started = [this](const auto &) {
        toState<StateCalendar>();
        Helpers::BigDataLog(BigData::Log_type::Client, "ChristmasEventStart", object().name());
    };
    Server::AdventStart(_christmasEvent->subType(), true, Asking::successOrMessage(*this, started));
}

void ModalChristmasEvent::tapDecorateButton() {
    Server::AdventPayout(_christmasEvent->subType(),
                         Asking::successOrMessage(*this, [this](const auto &request) { afterDecorate(*request); }));
}

void ModalChristmasEvent::afterDecorate(const ServerRequest &request) {
    ModalItemReceived::Make(Helpers::GetMML(request.parsed()["payout"]));
    // Must come before the tests below: it rereads the flag that `calendar()` uses and sets the
    // button that `isDecorateActive` reads.
    configureDecorate();
    setUpRewards();
    // A player who catches up on the last day gets that day's item with the answer, and decorates once more.
    if (calendar().isLastDayDone()) {
        Server::AdventDone(_christmasEvent->subType(), nullptr);
        toState<StateDone>();
    } else if (isDecorateActive()) { // the next stage has waited, too
        openEntryPage();
    } else {
        configureDescriptionBox(-1);
    }
}

void ModalChristmasEvent::tapFakeDecorateButton() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ADVENT_COLLECT_FIRST"));
}

void ModalChristmasEvent::tapDevJoin() {
    // `make` already hides the button from other players; the test keeps the request from being
    // sent for them if the method is reached in another way.
    if (Game::Me()->isDev())
        ServerBase::EventJoin(_christmasEvent->id(), nullptr);
}
