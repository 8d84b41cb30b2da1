#pragma once

#include "clubs/membership/ClubRank.h"
#include "ui/modals/StackableModal.h"

namespace engine {
class Text;
}
class MonoTray;
class ServerRequest;
class ToggleStateButton;
class ToggleStateGroup;

// The player's own club in two tabs: its name, description, news and join rule, with the edits that the player's rank
// allows, and its members. Each edit is saved at once. The screen leaves when the player has no club any more.
class ModalAllianceInfo : public StackableModal {
    REGISTERED;

public:
    static engine::Ref<ModalAllianceInfo> Make();
    engine::Ref<StackableModal> make();

    void showInfo();
    void showMembers();
    std::string getName() const;

    void onTab(const engine::Ref<ToggleStateButton> &button);
    void tapEditName();
    void tapEditDescription();
    void tapEditDescriptionPrivate();
    void tapChangeJoinRules();
    void tapChangePasscode();
    void tapLeave();

private:
    struct StateLoading;
    struct StateInfo;
    struct StateMembers;

    void afterSync();
    void showClub();
    void setJoinRuleText(int rule);
    void detemineInfoPermissions();
    void fillMembers();
    void countMembers();

    // What the server gets with each edit.
    struct Texts {
        std::string name, description, news;
        int joinRules;
    };
    // The callback of an editor. `edited` is the command's parameter for that text.
    std::function<void(const std::string &)> saveAs(std::string_view edited, std::string Texts::*text);
    // What the edit leaves alone is asked for first: another member may have changed it while this one was typing, and
    // an older server takes all four.
    void save(std::string_view edited, std::function<void(Texts &)> edit);
    void afterSave(const ServerRequest &answer);

    engine::Ref<engine::Text> _name;
    engine::Ref<engine::Text> _descrition;
    engine::Ref<engine::Text> _descriptionPrivate;
    engine::Ref<engine::Text> _descriptionPrivateAuthor;
    engine::Ref<engine::Text> _memberCount;
    engine::Ref<engine::Text> _passcode;
    Object _editNameButton;
    Object _editDescriptionButton;
    Object _editPrivateDescriptionButton;
    Object _joinRulesButton;
    Object _buttonChangePasscode;
    Object _passcodeArea;
    std::vector<Object> _joinRulesText;
    Object _updateNotice;
    engine::Ref<ToggleStateGroup> _tabs;
    engine::Ref<MonoTray> _members;

    ClubRank _rankPermissions;
    int _joinRules = 0;
    int _allianceId = 0;
    bool _displayUpdate = false;
};
