#pragma once

#include "social/network/FacebookFriendsList.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class InputField;
class Text;
} // namespace engine
class ChickletFacebookFriendSelect;
class MonoTray;

// Lets the player choose among the friends of the social network; at first all are chosen. Asks for the permission to
// see them where that is missing. Only the send button hands the choice over.
class ModalFacebookFriendSelect : public MonoModal {
    REGISTERED;

public:
    using Ids = std::vector<std::string>;
    using Callback = std::function<void(const Ids &)>;

    static engine::Ref<ModalFacebookFriendSelect> Make(Callback callback, FacebookFriendsList::ListType listType,
                                                       Ids excludes = {});
    // Sends an `AppRequest`, and tells how many it reached on top of `sent`.
    static void ChunkAndSend(Ids fbUserIds, const std::string &message, const std::string &data,
                             const std::string &title, std::function<void(int)> callback, int sent = 0);

    void addChicklet(const std::string &id, const engine::Ref<ChickletFacebookFriendSelect> &row);
    void onSearch();
    void tapAll();
    void tapNone();
    void tapInstalled();
    void tapSend();
    void tapGetFriendAccess();

private:
    struct StateLoading;
    struct StateLoaded;
    struct StateNoAccess : MonoState {};

    // The choice lives here, because a cell is made only when the list is scrolled that far.
    struct Friend {
        void show() const;

        FacebookFriendsList::Friend _facebookFriend;
        bool _toggle = true;
        bool _active = true; // the search finds it
        engine::Ref<ChickletFacebookFriendSelect> _chicklet = nullptr;
    };

    void load();
    void gotFriends(const FacebookFriendsList::Friends &list);
    void choose(bool (*isChosen)(const Friend &));
    void updateCount();

    engine::Ref<MonoTray> _tray;
    engine::Ref<engine::Text> _selectedCount;
    engine::Ref<engine::InputField> _input;

    Callback _callback;
    FacebookFriendsList::ListType _listType = FacebookFriendsList::ListType::All;
    Ids _excludes;
    std::vector<Friend> _friends;
};
