#pragma once

#include "engine/object/SceneObject.h"

class MarrowenRowSet;
class SharedAvatar;
class User;
namespace engine {
class Text;
}

// Shows the club mate who has drawn the most cards in this event, and the player's own count. Its template is
// "clubs/drawLeader"; it is blank until `gotMembers`.
class DrawCallLeader : public engine::Component {
    REGISTERED;

public:
    // The members' rows have come: shows them, and follows them from now on.
    void gotMembers();
    void tapLeader();

    void created() override;

private:
    void processAvatar();
    void showLeader(const std::shared_ptr<User> &leader, int draws);

    engine::Ref<engine::Text> _leaderCalls;
    engine::Ref<engine::Text> _yourCalls;
    engine::Ref<engine::Text> _leaderName;
    engine::Ref<engine::SceneObject> _avatarArea;
    engine::Ref<SharedAvatar> _avatar;

    std::shared_ptr<User> _knownLeader;
    int _knownCalls = -1;
    std::shared_ptr<MarrowenRowSet> _members;
    engine::Subscription _memberUpdate;
};
