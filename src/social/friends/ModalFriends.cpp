/*
 * Shows friends and blocked players in two trays, with a search over the first. `make` starts in
 * `StateLoading` and asks for a `FriendListSync`; `gotFriends` then collects the records, fills
 * both trays and enters `StateFriends`. Later changes to the "friends" rows go through
 * `followRelations`, which updates the trays without filling them anew. `_friends` and `_blocked`
 * hold the full lists, `_shownFriends` the ids the search lets through, and `_chicklets` the
 * rendered rows by user id.
 */
#include "social/friends/ModalFriends.h"

#include "core/contexts/Game.h"
#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/Text.h"
#include "engine/value/Unicode.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ChickletFriends.h"
#include "social/friends/FriendsList.h"
#include "social/profile/PlayerFields.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/controls/TabControl.h"
#include "ui/input/TapPause.h"
#include "ui/lists/ListLoader.h"

#include <algorithm>
#include <set>

using namespace engine;

namespace {

using Source = ModalFriends::FriendRecord::Source;

constexpr int friendsTab = 1, blockedTab = 2;
constexpr int rowsOfBlock = 30, rowsOfFrame = 3;

std::shared_ptr<User> userWith(const std::string &id) {
    return MarrowenAuthorityServer::Singleton().get<User>(id);
}

const char *nameOf(Source source) {
    return source == Source::FriendList ? "FriendList" : source == Source::Alliance ? "Alliance" : "Facebook";
}

// For club and network the name of the source serves as the state, which is what `ChickletFriends`
// tests for. A friend takes the state of the row as it is now, or an empty text if the row has
// gone.
std::string stateOf(const std::string &userId, Source source) {
    if (source != Source::FriendList)
        return nameOf(source);
    const auto row = (*Game::Me())["friends"]->get({userId});
    return row ? row->getString("state") : "";
}

void bringUpToDate(const ChickletFriends &row, const ModalFriends::FriendRecord &record) {
    // An unchanged row is left alone, so that news about one player doesn't pause the taps on all
    // the others.
    if (row.FriendState() == record.state)
        return;
    // The dispatch can move the row to another state. The pause comes after it, so that it falls
    // on the buttons which have just appeared.
    row.object().component<TieInDispatcher>()->dispatch(record.toDictionary());
    TapPause::On(*row.stateObject());
}

std::vector<std::string> idsOf(const std::vector<ModalFriends::FriendRecord> &records) {
    std::vector<std::string> ids;
    for (const auto &record : records)
        ids.push_back(record.userId);
    return ids;
}

// A request from "Zoe" comes before a friend called "Ann", and within each group the names follow
// the rules of the player's language. Being stable, the sort keeps equal names in the order in
// which they were collected.
void sortRequestsFirstThenByName(std::vector<ModalFriends::FriendRecord> &records) {
    const std::string language = LocalizationLoader::MyLanguageCode();
    std::ranges::stable_sort(records, [&](const auto &a, const auto &b) {
        return a.isRequest != b.isRequest ? a.isRequest : unicode::compare(a.name, b.name, language) < 0;
    });
}

} // namespace

// `name` and `state` read the member `userId`, as the parameter has been moved from. For that,
// `userId` must be declared before both in the class.
ModalFriends::FriendRecord::FriendRecord(std::string id, Source source, Mode mode, bool isRequest)
    : userId(std::move(id)),
      source(source),
      name(userWith(userId)->name()),
      isRequest(isRequest),
      state(stateOf(userId, source)),
      mode(mode) {}

// Looks up name, level and state afresh instead of copying them from the record, so the map is as
// new as the call.
ValueMap ModalFriends::FriendRecord::toDictionary() const {
    const auto who = userWith(userId);
    return {{"mode", mode == Mode::Select ? "Select" : "Explore"},
            {"source", nameOf(source)},
            {"userId", userId},
            {"isRequest", isRequest},
            {"name", who->name()},
            {"image", Helpers::imageURL(who)},
            {"level", who->level()},
            {"cardImage", PlayerFields::cardImage(*who)},
            {"state", stateOf(userId, source)}};
}

struct ModalFriends::StateLoading : MonoState {};

struct ModalFriends::StateFriends : ParentState<ModalFriends> {
    void enter(const ValueMap &) override {
        // Goes by the whole list, not by the search; `showWhetherFound` deals with a search that
        // finds nobody.
        _m->_noFriends->setActive(_m->_friends.empty());
        _m->_textInput->object().setActive(true);
        _m->_tabs->selectById(friendsTab);
    }
};

struct ModalFriends::StateBlocked : ParentState<ModalFriends> {
    void enter(const ValueMap &) override {
        _m->_noBlocked->setActive(_m->_blocked.empty());
        // The search covers only the friends, so its field is hidden here.
        _m->_textInput->object().setActive(false);
        _m->_tabs->selectById(blockedTab);
    }
};

REGISTER(ModalFriends, StackableModal) {
    field("_title", &ModalFriends::_title).required();
    field("_tabs", &ModalFriends::_tabs).required();
    field("_textInput", &ModalFriends::_textInput).required();
    field("_loader", &ModalFriends::_loader).required();
    field("_friendsTray", &ModalFriends::_friendsTray).required();
    field("_blockedTray", &ModalFriends::_blockedTray).required();
    field("_noFriends", &ModalFriends::_noFriends).required();
    field("_noBlocked", &ModalFriends::_noBlocked).required();
    field("_noMatch", &ModalFriends::_noMatch).required();
    // A pointer to `Make` would lose its default arguments, so a lambda without parameters is
    // registered; the plus turns it into a plain function pointer.
    method(
        "Make", +[] { return ModalFriends::Make(); });
    method("searchFriendsList", &ModalFriends::searchFriendsList);
    method("tapSwitchState", &ModalFriends::tapSwitchState);
    state<StateLoading>("StateLoading");
    state<StateFriends>("StateFriends");
    state<StateBlocked>("StateBlocked");
}

Ref<ModalFriends> ModalFriends::Make(Mode mode, SelectCallback selectCallback) {
    const auto screen = open<ModalFriends>("modal/modalFriends");
    if (screen)
        screen->make(mode, std::move(selectCallback));
    return screen;
}

void ModalFriends::make(Mode mode, SelectCallback selectCallback) {
    _mode = mode;
    _selectCallback = std::move(selectCallback);
    if (mode == Mode::Select)
        _title->setText(LocalizationLoader::GetLocalized("Source.FRIENDS_CHOOSE"));
    listen(_tabs->onTabSelected, [this](int id) { showTab(id); });
    // Changes that arrive while the list is loading are dropped by `followRelations`; nothing is
    // lost, because `gotFriends` collects all the records afterwards.
    listen((*Game::Me())["friends"]->OnFrameAfterChange, [this] { followRelations(); });
    syncFriendList();
}

// --- The lists ---

void ModalFriends::syncFriendList() {
    toState<StateLoading>();
    _loader->load([this] { ForceSync(); });
}

void ModalFriends::ForceSync() {
    ServerBase::FriendListSync({this, [this](const ServerRequest::Ref &sync) { gotFriends(*sync); }});
}

// Serves the first load and any later sync. While loading, the trays are filled from scratch;
// after that they are on show and only have to follow.
void ModalFriends::gotFriends(const ServerRequest &sync) {
    if (!sync.succeeded())
        return _loader->failed();
    // `dataOf` renews an entry only when its state has changed, so without this a new name or
    // level would not show up after a sync.
    _rowData.clear();
    _networkFriends = FriendsList::NetworkFriends(sync);
    if (!isIn<StateLoading>())
        return followRelations();
    collectRecords();
    showFriends(foundFriends());
    _blockedFiller = fill(_blockedTray, _blocked);
    toState<StateFriends>();
    TapPause::On(_friendsTray->cellParent()); // a second tap on what has opened the page answers no request
}

// The player, a toast or the other player may change a relation while the list is open. Whoever is in view keeps the
// place, so that a tap finds whom it was meant for; only the buttons change.
void ModalFriends::followRelations() {
    if (isIn<StateLoading>())
        return;
    // Remembered so that the page goes back to the friends only when the last blocked player has
    // just left, not when the blocked list was empty all along.
    const bool hadBlocked = !_blocked.empty();
    collectRecords();
    _blockedFiller->follow(dataOf(_blocked), "userId");
    const Records found = foundFriends();
    // Kept in step with the tray, as `searchFriendsList` compares its next result with these ids.
    _shownFriends = idsOf(found);
    _friendsFiller->follow(dataOf(found), "userId");
    showWhetherFound(found);
    // Rows that are already rendered get their new buttons here. A player without a rendered row
    // is skipped, and is brought up to date in `fill` when the row appears.
    for (const FriendRecord &record : _friends)
        if (const auto row = _chicklets[record.userId])
            bringUpToDate(*row, record);
    if (isIn<StateBlocked>() && hadBlocked && _blocked.empty()) {
        toState<StateFriends>();
        TapPause::On(_friendsTray->cellParent());
    }
}

// `listed` starts with the player's own id and takes in each id that is added, so nobody appears
// twice: a club member with a "Blocked" row goes to `_blocked` and is not added to `_friends` as
// well.
void ModalFriends::collectRecords() {
    _friends.clear();
    _blocked.clear();
    std::set<std::string> listed{Game::Me()->id()};
    for (const auto &row : (*Game::Me())["friends"]->rows())
        if (const std::string id = row->getString("userid"), relation = row->getString("state");
            relation != "Blockee" && listed.insert(id).second)
            (relation == "Blocked" ? _blocked : _friends)
                .emplace_back(id, Source::FriendList, _mode, relation == "Asked");
    const auto addNew = [&](Source source, const std::vector<std::string> &ids) {
        for (const std::string &id : ids)
            if (listed.insert(id).second)
                _friends.emplace_back(id, source, _mode, false);
    };
    // The club goes before the network, so whoever is in both is listed as "Alliance".
    addNew(Source::Alliance, FriendsList::ClubMembers());
    addNew(Source::Facebook, _networkFriends);
    sortRequestsFirstThenByName(_friends);
    sortRequestsFirstThenByName(_blocked);
}

// The search goes through the records, not the rows: making hundreds of rows only to hide them would take many frames.
ModalFriends::Records ModalFriends::foundFriends() const {
    // Finds any part of a name regardless of case, or of a user id: "an" matches both "Anna" and
    // "Joanna". An empty field matches everybody.
    const std::string wanted = unicode::lower(_textInput->text());
    Records found;
    for (const FriendRecord &record : _friends)
        if (unicode::lower(record.name).find(wanted) != std::string::npos ||
            record.userId.find(wanted) != std::string::npos)
            found.push_back(record);
    return found;
}

void ModalFriends::showFriends(const Records &found) {
    _shownFriends = idsOf(found);
    _friendsFiller = fill(_friendsTray, found);
    showWhetherFound(found);
}

void ModalFriends::showWhetherFound(const Records &found) {
    // Without any friends the page already shows `_noFriends`, so a search is in vain only if
    // there was somebody to find.
    const bool isInVain = found.empty() && !_friends.empty();
    _friendsTray->object().setActive(!isInVain);
    _noMatch->setActive(isInVain);
}

// Keeps each player's finished map in `_rowData`, so that searching again and again doesn't build
// the same rows each time. A changed state has the map made anew.
MonoTray::DataSources ModalFriends::dataOf(const Records &records) {
    MonoTray::DataSources sources;
    for (const FriendRecord &record : records) {
        ValueMap &data = _rowData[record.userId];
        if (data["state"].text() != record.state)
            data = record.toDictionary();
        sources.emplace_back(data);
    }
    return sources;
}

MonoTray::LazyFiller ModalFriends::fill(const Ref<MonoTray> &tray, const Records &records) {
    MonoTray::LazyFiller filler(tray, rowsOfBlock);
    for (const TieInDataSource &row : dataOf(records))
        filler.addDataSource(row);
    // Set up before `fill` starts, so that no row is missed. Each rendered row has its events
    // connected and is noted by user id; one that is rendered again, such as after a search, takes
    // the place of the earlier one.
    listen(filler.OnChickletRendered(), [this](const MonoTray::Item &item) {
        const auto row = item->component<ChickletFriends>();
        listen(row->onFriendStateChange, [this](const auto &) { handleFriendStateChange(); });
        listen(row->onFriendStateError, [this](const auto &) { handleChickletError(); });
        _chicklets[row->UserID()] = row;
        // Its data has waited since the list was filled.
        if (const auto record = std::ranges::find(_friends, row->UserID(), &FriendRecord::userId);
            record != _friends.end())
            bringUpToDate(*row, *record);
    });
    filler.clear().perFrame(rowsOfFrame).fill();
    return filler;
}

// --- What the player does ---

void ModalFriends::searchFriendsList() {
    if (isIn<StateLoading>())
        return;
    // The tray is filled anew only if the ids or their order differ from what is shown: typing on
    // from "an" to "ann" with the same hits leaves the rows where they are.
    if (const Records found = foundFriends(); found.empty() || idsOf(found) != _shownFriends)
        showFriends(found);
}

// Acts only when tab and state disagree, so choosing the open tab again does nothing. Any id but
// `blockedTab` stands for the friends.
void ModalFriends::showTab(int id) {
    if ((id == blockedTab) != isIn<StateBlocked>())
        tapSwitchState();
}

// Does nothing in `StateLoading`, so a tab tapped too early can't show trays that haven't been
// filled.
void ModalFriends::tapSwitchState() {
    if (isIn<StateFriends>())
        toState<StateBlocked>();
    else if (isIn<StateBlocked>())
        toState<StateFriends>();
}

// Reached from `ChickletFriends::tapSelect`. Without a callback the choice has no effect, and the
// screen isn't closed here.
void ModalFriends::wasSelected(const std::shared_ptr<User> &who) {
    if (_selectCallback)
        _selectCallback(who);
}
