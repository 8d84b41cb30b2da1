#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Text;
} // namespace engine
class AnimButton;
class User;

// A player in `ModalFriends`, with the buttons that fit how the two stand to each other. Its data comes from
// `ModalFriends::FriendRecord`. While the server is asked the buttons are off, and the row moves on only at a yes.
class ChickletFriends : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    using ChickletFriendsDelegate = engine::Event<engine::Ref<ChickletFriends>>;

    TieInDataSource process(TieInDataSource data) override;
    void detectState();

    const std::string &UserID() const { return _friendId; }
    const std::string &FriendState() const { return _friendState; }
    const std::string &Name() const { return _name; }

    void tapMe();
    void tapMessage();
    void tapGift();
    void tapSelect();
    void tapAddFriend();
    void tapCancelRequest();
    void tapReplyFriend(int value); // a `FriendReply`
    void tapRemoveFriend();
    void tapUnblock();

    ChickletFriendsDelegate onFriendStateChange; // not for a request that the player has sent
    ChickletFriendsDelegate onFriendStateError;  // once the player has seen it

private:
    struct StateSelectable : MonoState {};
    struct StatePending : MonoState {};
    struct StateAsked : MonoState {};
    struct StateFriends : MonoState {};
    struct StateBlocked : MonoState {};
    struct StateNotFriends : MonoState {};

    // The callback for a command. News to both are told to the other player at a yes, even if this row has gone.
    ServerRequest::Callback waitForYes(std::function<void()> next, bool isNewsToBoth = false);
    template <class State> void changeTo();
    void reply(int value);

    engine::Ref<engine::Text> _appFriend;
    engine::Ref<AnimButton> _unfriendButton;
    engine::Ref<engine::Image> _onlineStatusDisplay;
    engine::Ref<engine::Text> _onlineStatus;

    std::string _friendId;
    std::string _friendState;
    std::string _mode;
    std::string _name;
    std::shared_ptr<User> _who;
};
