#pragma once

#include "ui/lists/LazyFiller.h"
#include "ui/modals/StackableModal.h"

namespace engine {
class InputField;
class Text;
} // namespace engine
class ChickletFriends;
class ListLoader;
class ServerRequest;
class TabControl;
class User;

// The screen of everybody whom the player knows: requests, friends, club mates and friends from the social network, and
// on a second tab those who are blocked. It is also where other screens have a player chosen; it stays open then:
//
//     ModalStack::Show(ModalFriends::Make(ModalFriends::Mode::Select, [](const auto &who) {
//         ModalStack::Current()->pop();
//         …
//     }));
class ModalFriends : public StackableModal {
    REGISTERED;

public:
    enum class Mode { Explore, Select };
    using SelectCallback = std::function<void(const std::shared_ptr<User> &)>;

    // One listed player.
    struct FriendRecord {
        enum class Source { FriendList, Alliance, Facebook };

        FriendRecord(std::string userId, Source source, Mode mode, bool isRequest);
        engine::ValueMap toDictionary() const; // the data of a `ChickletFriends`

        std::string userId;
        Source source;
        std::string name;
        bool isRequest;
        std::string state; // of the row in "friends"; without one "Alliance" or "Facebook"
        Mode mode;
    };

    static engine::Ref<ModalFriends> Make(Mode mode = Mode::Explore, SelectCallback selectCallback = nullptr);
    void make(Mode mode, SelectCallback selectCallback);

    void syncFriendList();
    void ForceSync(); // without the loading look: the rows keep their places
    void searchFriendsList();
    void tapSwitchState();
    void wasSelected(const std::shared_ptr<User> &who);

private:
    struct StateLoading;
    struct StateFriends;
    struct StateBlocked;
    using Records = std::vector<FriendRecord>;

    void gotFriends(const ServerRequest &sync);
    void followRelations();
    void collectRecords();
    Records foundFriends() const; // those that fit the search
    void showFriends(const Records &found);
    void showWhetherFound(const Records &found);
    MonoTray::DataSources dataOf(const Records &records);
    MonoTray::LazyFiller fill(const engine::Ref<MonoTray> &tray, const Records &records);
    void handleFriendStateChange() { ForceSync(); }
    void handleChickletError() { ForceSync(); }
    void showTab(int id);

    engine::Ref<engine::Text> _title;
    engine::Ref<TabControl> _tabs;
    engine::Ref<engine::InputField> _textInput;
    engine::Ref<ListLoader> _loader; // shows only the looks for loading and failed
    engine::Ref<MonoTray> _friendsTray;
    engine::Ref<MonoTray> _blockedTray;
    Object _noFriends;
    Object _noBlocked;
    Object _noMatch;

    Mode _mode = Mode::Explore;
    SelectCallback _selectCallback;
    Records _friends;
    Records _blocked;
    std::vector<std::string> _networkFriends;
    std::vector<std::string> _shownFriends;
    std::optional<MonoTray::LazyFiller> _friendsFiller; // of the lists as they are
    std::optional<MonoTray::LazyFiller> _blockedFiller;
    // By user id: the rows made so far, and their data, which the search would otherwise collect anew for each letter.
    std::map<std::string, engine::Ref<ChickletFriends>> _chicklets;
    std::map<std::string, engine::ValueMap> _rowData;
};
