/*
 * Shows the player's club after a sync with the server, and sends edits back. Loading hides the
 * tabs until the answer is there; then afterSync attaches the listeners, fills the texts and opens
 * the info tab. An edit runs from an editor through save, which syncs again, changes one text and
 * sends all of them, and afterSave shows the rows that came back. The club is looked up anew from
 * Game::Me() in each step, because it can be gone after any answer.
 */
#include "clubs/membership/ModalAllianceInfo.h"

#include "clubs/joining/ClubCrest.h"
#include "clubs/joining/ModalAllianceJoinRules.h"
#include "clubs/membership/Alliance.h"
#include "clubs/membership/AllianceSync.h"
#include "contract/Clubs.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Unicode.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/controls/ToggleStateGroup.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"
#include "ui/lists/LazyFiller.h"

#include <algorithm>

using namespace engine;

namespace {

std::string words(std::string_view key) {
    return LocalizationLoader::GetLocalized(key);
}

// An author id of 0 or less means that nobody signed, and gives an empty text.
std::string signatureOf(int author) {
    if (author <= 0)
        return "";
    return "- " + unicode::isolated(MarrowenAuthorityServer::Singleton().get<User>(std::to_string(author))->name());
}

} // namespace

struct ModalAllianceInfo::StateLoading : ParentState<ModalAllianceInfo> {
    void enter(const ValueMap &) override {
        const auto club = Game::Me()->alliance();
        // The notice stays hidden while loading. Whether it is due is worked out here, from the
        // rows as they are before the sync, and kept in _displayUpdate until afterSync shows it.
        _m->_updateNotice->setActive(false);
        _m->_displayUpdate =
            club && Game::Me()->personal()->getInt("alliance_message_timestamp") != club->descriptionPrivateTimestamp();
        _m->_tabs->object().setActive(false);
        // The callback doesn't look at whether the sync succeeded: afterSync goes on with the rows
        // that the game has by then.
        ServerBase::AllianceSync({_m.handle(), [screen = _m](const ServerRequest::Ref &) { screen->afterSync(); }});
    }
};

// Entering the tab reads the rank again, so the edit buttons follow a promotion or demotion that
// came in meanwhile.
struct ModalAllianceInfo::StateInfo : ParentState<ModalAllianceInfo> {
    void enter(const ValueMap &) override { _m->detemineInfoPermissions(); }
};

// The list is built on each entry, so coming back to this tab sorts the members anew.
struct ModalAllianceInfo::StateMembers : ParentState<ModalAllianceInfo> {
    void enter(const ValueMap &) override { _m->fillMembers(); }
};

REGISTER(ModalAllianceInfo, StackableModal) {
    field("_name", &ModalAllianceInfo::_name).required();
    field("_descrition", &ModalAllianceInfo::_descrition).required();
    field("_descriptionPrivate", &ModalAllianceInfo::_descriptionPrivate).required();
    field("_descriptionPrivateAuthor", &ModalAllianceInfo::_descriptionPrivateAuthor).required();
    field("_memberCount", &ModalAllianceInfo::_memberCount).required();
    field("_passcode", &ModalAllianceInfo::_passcode).required();
    field("_editNameButton", &ModalAllianceInfo::_editNameButton).required();
    field("_editDescriptionButton", &ModalAllianceInfo::_editDescriptionButton).required();
    field("_editPrivateDescriptionButton", &ModalAllianceInfo::_editPrivateDescriptionButton).required();
    field("_joinRulesButton", &ModalAllianceInfo::_joinRulesButton).required();
    field("_buttonChangePasscode", &ModalAllianceInfo::_buttonChangePasscode).required();
    field("_passcodeArea", &ModalAllianceInfo::_passcodeArea).required();
    // The one field that isn't required: setJoinRuleText goes over as many labels as there are,
    // even none.
    field("_joinRulesText", &ModalAllianceInfo::_joinRulesText);
    field("_updateNotice", &ModalAllianceInfo::_updateNotice).required();
    field("_tabs", &ModalAllianceInfo::_tabs).required();
    field("_members", &ModalAllianceInfo::_members).required();
    method("Make", &ModalAllianceInfo::Make);
    method("showInfo", &ModalAllianceInfo::showInfo);
    method("showMembers", &ModalAllianceInfo::showMembers);
    method("tapEditName", &ModalAllianceInfo::tapEditName);
    method("tapEditDescription", &ModalAllianceInfo::tapEditDescription);
    method("tapEditDescriptionPrivate", &ModalAllianceInfo::tapEditDescriptionPrivate);
    method("tapChangeJoinRules", &ModalAllianceInfo::tapChangeJoinRules);
    method("tapChangePasscode", &ModalAllianceInfo::tapChangePasscode);
    method("tapLeave", &ModalAllianceInfo::tapLeave);
    state<StateLoading>("StateLoading");
    state<StateInfo>("StateInfo");
    state<StateMembers>("StateMembers");
}

// Gives null when the screen can't be created, so a caller has to test the result before using it.
Ref<ModalAllianceInfo> ModalAllianceInfo::Make() {
    const auto screen = create<ModalAllianceInfo>("modal/modalAllianceInfo", CanvasManager::Layer::Modal);
    if (screen)
        screen->make();
    return screen;
}

// Loading is entered before the base class goes on, so the notice and the tabs are already hidden
// by then.
Ref<StackableModal> ModalAllianceInfo::make() {
    toState<StateLoading>();
    return StackableModal::make();
}

// Runs once the sync is answered. The club's id has to be stored before the listener is attached,
// since the listener compares each later change with it: a change to 0 or to another club closes
// the screen.
void ModalAllianceInfo::afterSync() {
    _allianceId = Game::Me()->getInt("alliance");
    if (_allianceId == 0)
        return leave();
    // While an answer is applied, its other rows are still to come.
    listen(Game::Me()->defaultRow()->OnFrameAfterChange, [this](const auto &row) {
        if (row->getInt("alliance") != _allianceId)
            leave();
    });
    // A change of the members updates only their number. The list itself waits for the next entry
    // of its tab.
    listen(Game::Me()->alliance()->getRowSet("members")->OnFrameAfterChange, [this] { countMembers(); });
    _tabs->object().setActive(true);
    listen(_tabs->onToggleChanged, [this](const Ref<ToggleStateButton> &button) { onTab(button); });
    // Shows what StateLoading found out before the sync, not a new comparison.
    _updateNotice->setActive(_displayUpdate);
    showClub();
    showInfo();
}

// Brings everything on the info tab in line with the club's row, after loading and after each
// save. Without a club it changes nothing.
void ModalAllianceInfo::showClub() {
    const auto club = Game::Me()->alliance();
    if (!club)
        return;
    const std::string news = club->descriptionPrivate();
    // Kept as the choice with which the join rule dialog starts.
    _joinRules = club->joinRules();
    setJoinRuleText(_joinRules);
    // The news goes out under two keys, and whether there is any under two more: "showPrivate" as
    // the text "True" or "False", "noNews" as a bool with the opposite meaning.
    processAndDispatch(ValueMap{{"name", club->name()},
                                {"crest", crestOfClub(_allianceId)},
                                {"description", club->description()},
                                {"noDescription", club->description().empty()},
                                {"descriptionPrivate", news},
                                {"privateMessage", news},
                                {"descriptionPrivateAuthor", signatureOf(club->descriptionPrivateAuthor())},
                                {"showPrivate", news.empty() ? "False" : "True"},
                                {"noNews", news.empty()},
                                {"passcode", club->passcode()}});
    detemineInfoPermissions();
}

// The rule's number is also the place of its label: rule 1 shows the second label and hides the
// others. A number beyond the list hides them all.
void ModalAllianceInfo::setJoinRuleText(int rule) {
    for (int i = 0; i < std::ssize(_joinRulesText); ++i)
        _joinRulesText[std::size_t(i)]->setActive(i == rule);
    _passcodeArea->setActive(rule == JoinRule::ByPasscode);
}

// Without a club the rank is 0. Each button depends on its own column, which grants the edit only
// when it is 1.
void ModalAllianceInfo::detemineInfoPermissions() {
    const auto club = Game::Me()->alliance();
    _rankPermissions = ClubRank(club ? club->rank() : 0);
    _editNameButton->setActive(_rankPermissions.grants("edit_name"));
    _editDescriptionButton->setActive(_rankPermissions.grants("edit_description"));
    _editPrivateDescriptionButton->setActive(_rankPermissions.grants("edit_news"));
    _joinRulesButton->setActive(_rankPermissions.grants("edit_join_rules"));
    _buttonChangePasscode->setActive(_rankPermissions.grants("reset_passcode"));
}

// --- Tabs ---

void ModalAllianceInfo::onTab(const Ref<ToggleStateButton> &button) {
    // The info tab is known by its place: it must stay the first child among its siblings, as any
    // other button opens the members.
    if (button->object().siblingIndex() == 0)
        showInfo();
    else
        showMembers();
}

void ModalAllianceInfo::showInfo() {
    toState<StateInfo>();
}

void ModalAllianceInfo::showMembers() {
    toState<StateMembers>();
}

// Sorts a copy, so the club's own order is untouched. Most draws come first and the higher rank
// decides between equal ones: 5 draws at rank 1 go before 3 draws at rank 4. Members equal in both
// keep the club's order, as the sort is stable.
void ModalAllianceInfo::fillMembers() {
    const auto club = Game::Me()->alliance();
    if (!club)
        return;
    auto members = club->members();
    std::ranges::stable_sort(members, std::greater(), [](const auto &member) {
        return std::pair(Alliance::eventCounter(*member, "draws"), member->getInt("rank"));
    });
    // The tray is cleared first, as it still has the members of an earlier visit to this tab.
    MonoTray::LazyFiller(_members).clear().fillWith(members).fill();
    countMembers();
}

// Called by the listener as well as by fillMembers, so it has to cope with a club that is gone,
// and then leaves the old number.
void ModalAllianceInfo::countMembers() {
    if (const auto club = Game::Me()->alliance())
        _memberCount->setText(LocalizationLoader::GetLocalized(
            "Source.CLUB_MEMBERS", {int(club->members().size()), Helpers::settingString("alliance_size")}));
}

// --- Editing ---

std::string ModalAllianceInfo::getName() const {
    return _name->text();
}

// The editor starts with the name as shown on the screen. Unlike the other texts, the name has a
// least length as well as a greatest one, both from the settings.
void ModalAllianceInfo::tapEditName() {
    ModalSetField::Make(getName(), words("Source.CHANGE_NAME"), saveAs("name", &Texts::name),
                        ModalSetField::EditType::SingleLine, Helpers::settingInt("alliance_name_max"),
                        Helpers::settingInt("alliance_name_min"), true);
}

void ModalAllianceInfo::tapEditDescription() {
    ModalSetField::Make(_descrition->text(), words("Source.CHANGE_PUBLIC_DESCRIPTION"),
                        saveAs("description", &Texts::description), ModalSetField::EditType::MultiLine,
                        Helpers::settingInt("alliance_desc_public_max"), -1, true);
}

// The player's name is put under the news at once, before the server has answered. When the answer
// comes, showClub writes the signature again from the club's row, so a refused edit doesn't keep
// the wrong author.
void ModalAllianceInfo::tapEditDescriptionPrivate() {
    const auto signAndSave = [screen = Ref(this),
                              save = saveAs("descriptionPrivate", &Texts::news)](const std::string &news) {
        if (screen)
            screen->_descriptionPrivateAuthor->setText("- " + unicode::isolated(Game::Me()->name()));
        save(news);
    };
    ModalSetField::Make(_descriptionPrivate->text(), words("Source.CHANGE_PRIVATE_NEWS"), signAndSave,
                        ModalSetField::EditType::MultiLine, Helpers::settingInt("alliance_desc_private_max"), -1, true);
}

// The label changes at once, but _joinRules doesn't: showClub sets it when the save is answered,
// and also brings back the old label after a refusal.
void ModalAllianceInfo::tapChangeJoinRules() {
    ModalAllianceJoinRules::Make(_joinRules, [screen = Ref(this)](int rule) {
        if (!screen)
            return;
        screen->setJoinRuleText(rule);
        screen->save("joinRules", [rule](Texts &club) { club.joinRules = rule; });
    });
}

// The member pointer says which of the texts gets the typed one. The callback keeps `edited` only
// as a view until the editor is done and the command is sent, so it must refer to characters that
// live that long, such as a literal.
std::function<void(const std::string &)> ModalAllianceInfo::saveAs(std::string_view edited, std::string Texts::*text) {
    return [screen = Ref(this), edited, text](const std::string &typed) {
        if (screen)
            screen->save(edited, [text, typed](Texts &club) { club.*text = typed; });
    };
}

// Syncs, takes all texts from the fresh rows, applies the one edit and sends the lot. If another
// member renames the club while the player types a description, the new name is what goes out with
// it.
void ModalAllianceInfo::save(std::string_view edited, std::function<void(Texts &)> edit) {
    // Input is paused from here until resume is called, so every path below has to end in exactly
    // one call of `answered`, or the screen would stay blocked. It resumes even when the screen
    // itself is gone.
    const auto answered = [screen = Ref(this), resume = interactabilityPause()](const ServerRequest::Ref &answer) {
        resume();
        // Only a refused name has words of its own; any other failure, also one of the sync, gets
        // the general message.
        if (!answer->succeeded())
            ModalMessage::Make(words(answer->parsed()["code"].integer() == AnswerCode::ClubNameRefused
                                         ? "Source.FILTERED_NAME_WARNING"
                                         : "Source.SOMETHING_WENT_WRONG"));
        if (screen)
            screen->afterSave(*answer);
    };
    ServerBase::AllianceSync([edited, edit = std::move(edit), answered](const ServerRequest::Ref &fresh) {
        const auto club = Game::Me()->alliance();
        // A failed sync ends here with its message, and nothing is sent. If the sync succeeded but
        // the club is gone, there is no message and afterSave leaves the screen.
        if (!fresh->succeeded() || !club)
            return answered(fresh);
        Texts texts{club->name(), club->description(), club->descriptionPrivate(), club->joinRules()};
        edit(texts);
        ServerBase::AllianceUpdateInfo(texts.name, texts.description, texts.news, texts.joinRules, edited, answered);
    });
}

// Either way the answer has brought the club's rows as they now are.
void ModalAllianceInfo::afterSave(const ServerRequest &answer) {
    showClub();
    if (answer.succeeded())
        leave();
}

// The new passcode is read from the club's row, not from the answer handed to the callback, so the
// row has to be up to date by then.
void ModalAllianceInfo::tapChangePasscode() {
    Asking::confirmAndSend(
        *this, words("Source.RESET_PASSCODE"), [](auto answer) { ServerBase::AlliancePasscodeReset{answer}; },
        [this](const auto &) {
            if (const auto club = Game::Me()->alliance())
                _passcode->setText(club->passcode());
        });
}

// Once confirmed, the screen leaves right after the request, without waiting for a result.
void ModalAllianceInfo::tapLeave() {
    Asking::confirm(*this, words("Source.LEAVE_CONFIRM"), [this] {
        AllianceSync::LeaveClub();
        leave();
    });
}
