#pragma once

#include "server/requests/ServerRequest.h"
#include "ui/modals/StackableModal.h"

class MonoTray;
class User;

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

// The screen about one player: picture, club, tournament standing, trophies, card backs, and statistics beside one's
// own. Its buttons follow from how the two players stand to each other. The caller pushes it on the `ModalStack`,
// or leaves it over a dialog with its close button; there it opens none of the stack's screens, which would lie behind.
class ModalPlayerCard : public StackableModal {
    REGISTERED;

public:
    // With `isFacebook` the id is the social network's, and the server tells whose it is.
    static engine::Ref<ModalPlayerCard> Make(const std::string &userId, bool isFacebook, bool closeButton);
    static engine::Ref<ModalPlayerCard> Make(const std::shared_ptr<User> &who, bool isFacebook, bool closeButton);

    const std::shared_ptr<User> &who() const { return _who; }

    void close() override;

    void tapFriendRequest();
    void tapMessage();
    void tapSendMessage() { tapMessage(); }
    void tapGift();
    void tapViewAlliance();
    void tapBlock();
    void tapCardBack();

private:
    struct StateLoading;
    struct StateLoaded;
    // Of `_friendMachine`.
    struct StateMe : MonoState {};
    struct StateFriends : MonoState {};
    struct StatePending : MonoState {};
    struct StateBlocked : MonoState {};
    struct StateNotFriends : MonoState {};

    void make(const std::shared_ptr<User> &who, bool isFacebook, bool closeButton);
    void receive(const ServerRequest::Ref &request);
    bool isOnStack();
    bool isMe() const;
    void dispatch();
    void fillStats();
    void fillCardBacks();
    void determineButtons();
    void updateSelf();
    void doBlock();

    Object _themAvatar;
    engine::Ref<MonoTray> _gridCardBacks;
    engine::Ref<MonoTray> _gridTrohpies;
    engine::Ref<MonoTray> _statsTray;
    Object _onlineBall;
    Object _offlineBall;
    engine::Ref<engine::Button> _allianceButton;
    engine::Ref<engine::Text> _allianceButtonLabel;
    engine::Ref<MonoStateMachine> _friendMachine;
    Object _closeButton;
    Object _changeCardBackButton;
    engine::Ref<engine::Image> _statThemAvatar;
    engine::Ref<engine::Image> _statYouAvatar;
    engine::Ref<engine::Image> _cardBack;
    Object _thisIsYouLabel;

    std::shared_ptr<User> _who;
    bool _isFacebook = false;
    ServerRequest::Ref _req;
    std::size_t _cardbackCount = 0;
};
