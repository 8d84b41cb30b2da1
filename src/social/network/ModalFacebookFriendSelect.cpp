/*
 * Shows the friends as cells with a box to tick and gives the chosen ids to the callback. `load()`
 * enters the loading state, whose fetch ends in `gotFriends()`, which goes on to the list or to
 * the state without access. The choice and the search result are kept in `_friends`; cells join
 * through `addChicklet()` when they get their data, and `Friend::show()` brings a cell in line
 * with its entry.
 */
#include "social/network/ModalFacebookFriendSelect.h"

#include "core/states/WhileIn.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/text/Text.h"
#include "engine/value/Unicode.h"
#include "social/network/AppRequest.h"
#include "social/network/ChickletFacebookFriendSelect.h"
#include "ui/lists/LazyFiller.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

struct ModalFacebookFriendSelect::StateLoading : ParentState<ModalFacebookFriendSelect> {
    void enter(const ValueMap &) override {
        _m->_tray->setFilling(true);
        FacebookFriendsList(_m->_listType, whileIn(*this, [this](const auto &list) { _m->gotFriends(list); }));
    }
};

struct ModalFacebookFriendSelect::StateLoaded : ParentState<ModalFacebookFriendSelect> {
    void enter(const ValueMap &parameters) override {
        const auto *loaded = parameters["friends"].as<FacebookFriendsList::Friends>();
        if (!loaded)
            return;
        MonoTray::LazyFiller filler(_m->_tray);
        for (const auto &person : *loaded)
            if (!std::ranges::count(_m->_excludes, person.id)) {
                filler.addDataSource(person.asDictionary());
                // Entries must be in `_friends` before the fill below, because a new cell looks
                // for its own there by id.
                _m->_friends.push_back({person});
            }
        filler.fill();
        _m->_tray->setFilling(false);
        _m->updateCount();
    }
};

REGISTER(ModalFacebookFriendSelect, MonoModal) {
    field("_tray", &ModalFacebookFriendSelect::_tray).required();
    field("_selectedCount", &ModalFacebookFriendSelect::_selectedCount).required();
    field("_input", &ModalFacebookFriendSelect::_input).required();
    method("onSearch", &ModalFacebookFriendSelect::onSearch);
    method("tapAll", &ModalFacebookFriendSelect::tapAll);
    method("tapNone", &ModalFacebookFriendSelect::tapNone);
    method("tapInstalled", &ModalFacebookFriendSelect::tapInstalled);
    method("tapSend", &ModalFacebookFriendSelect::tapSend);
    method("tapGetFriendAccess", &ModalFacebookFriendSelect::tapGetFriendAccess);
    state<StateLoading>("StateLoading");
    state<StateLoaded>("StateLoaded");
    state<StateNoAccess>("StateNoAccess");
}

Ref<ModalFacebookFriendSelect> ModalFacebookFriendSelect::Make(Callback callback,
                                                               FacebookFriendsList::ListType listType, Ids excludes) {
    const auto picker = open<ModalFacebookFriendSelect>("modal/modalFacebookFriendSelect");
    picker->_callback = std::move(callback);
    picker->_listType = listType;
    picker->_excludes = std::move(excludes);
    // Comes last, since loading reads the list type and the excluded ids set above.
    picker->load();
    return picker;
}

void ModalFacebookFriendSelect::ChunkAndSend(Ids fbUserIds, const std::string &message, const std::string &data,
                                             const std::string &title, std::function<void(int)> callback, int sent) {
    // The two null callbacks are those for single chunks, which `AppRequest` checks for; the final
    // one it calls unchecked, so `callback` must be set.
    AppRequest{message, data, title, nullptr, nullptr, std::move(callback)}.sendTo(std::move(fbUserIds), sent);
}

// Also at the answer to a second tap for the permission, when the list is there already.
void ModalFacebookFriendSelect::load() {
    _friends.clear();
    _tray->clear();
    toState<StateLoading>();
}

void ModalFacebookFriendSelect::gotFriends(const FacebookFriendsList::Friends &list) {
    // The fetch doesn't tell a refusal from a player without friends, so the permission is looked
    // at afterwards. Without it, even a list that came is not shown.
    if (FacebookFriendsList::HasFriendlistPermissions())
        toState<StateLoaded>({{"friends", Value::of(list)}});
    else
        toState<StateNoAccess>();
}

void ModalFacebookFriendSelect::Friend::show() const {
    // A friend not yet scrolled to has no cell. The values wait in the entry until `addChicklet()`
    // shows them.
    if (!_chicklet)
        return;
    _chicklet->setToggle(_toggle);
    _chicklet->object().setActive(_active);
}

void ModalFacebookFriendSelect::addChicklet(const std::string &id, const Ref<ChickletFacebookFriendSelect> &row) {
    for (std::size_t place = 0; place < _friends.size(); ++place) {
        if (_friends[place]._facebookFriend.id != id)
            continue;
        _friends[place]._chicklet = row;
        _friends[place].show();
        // Keeps the index and not the entry's address, which would break when the vector grows.
        listen(row->onToggled(), [this, place](bool chosen, const auto &) {
            _friends.at(place)._toggle = chosen;
            updateCount();
        });
    }
}

void ModalFacebookFriendSelect::onSearch() {
    _tray->scrollToStart();
    const std::string wanted = unicode::upper(_input->text());
    for (Friend &person : _friends) {
        // Both sides are in capitals, so "an" finds "Anna" and "Dan", and an empty field finds
        // everybody. The search only hides cells: a hidden friend keeps the tick, and is counted
        // and sent.
        person._active = unicode::upper(person._facebookFriend.name).find(wanted) != std::string::npos;
        person.show();
    }
}

// Applies to the whole list, including friends whom the search hides. Setting a cell's tick from
// here is silent, so the count is updated once at the end.
void ModalFacebookFriendSelect::choose(bool (*isChosen)(const Friend &)) {
    for (Friend &person : _friends) {
        person._toggle = isChosen(person);
        person.show();
    }
    updateCount();
}

void ModalFacebookFriendSelect::tapAll() {
    choose([](const Friend &) { return true; });
}

void ModalFacebookFriendSelect::tapNone() {
    choose([](const Friend &) { return false; });
}

void ModalFacebookFriendSelect::tapInstalled() {
    choose([](const Friend &person) {
        return person._facebookFriend.installStatus == FacebookFriendsList::Friend::InstallStatus::Installed;
    });
}

void ModalFacebookFriendSelect::updateCount() {
    const auto chosen = std::ranges::count(_friends, true, &Friend::_toggle);
    _selectedCount->setText(LocalizationLoader::GetLocalized(Localization::SELECTED_COUNT, {chosen}));
}

void ModalFacebookFriendSelect::tapSend() {
    Ids who;
    for (const Friend &person : _friends)
        if (person._toggle)
            who.push_back(person._facebookFriend.id);
    // Taking the callback out of the field lets it run once at most, even if the button is tapped
    // again. It also runs with an empty list when nobody is chosen.
    if (const Callback callback = std::exchange(_callback, nullptr))
        callback(who);
    close();
}

void ModalFacebookFriendSelect::tapGetFriendAccess() {
    // The answer to the login may come after the picker has gone, hence the check before loading
    // again.
    FacebookFriendsList::RequestFriendListPermissions([self = Ref(this)] {
        if (self)
            self->load();
    });
}
