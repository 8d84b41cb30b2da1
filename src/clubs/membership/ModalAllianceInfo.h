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

    void takeShownTexts();
    // The callback of an editor: saves the shown texts, with what was typed in place of that one.
    std::function<void(const std::string &)> saveAs(std::string ModalAllianceInfo::*text);
    void save();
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
    std::string _tempName;
    std::string _tempDescription;
    std::string _tempClubDescription; // the news
    int _allianceId = 0;
    bool _displayUpdate = false;
};
