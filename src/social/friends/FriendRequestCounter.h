#pragma once

#include "engine/object/SceneObject.h"

// Shows on a `ui/badge` how many players wait for an answer to their friend request, and hides it when none does.
class FriendRequestCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void count();

    engine::Ref<engine::SceneObject> _counter;
};
