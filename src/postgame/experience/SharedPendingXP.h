#pragma once

#include "engine/object/SceneObject.h"

// One point of experience in a bubble that drifts over the lobby. A tap collects it into the level bar; after some
// seconds it goes there by itself, unseen while a page or a dialog lies over the lobby.
class SharedPendingXP : public engine::Component {
    REGISTERED;

public:
    // The callback runs once, when the bubble has arrived.
    static engine::Ref<SharedPendingXP> Make(std::function<void()> callback);

    void tapMe();

    void update() override;

private:
    void setAdrift();
    bool isSeen() const;
    void keepOutOfTheWay();

    engine::Ref<engine::SceneObject> _container; // what spins

    std::function<void()> _callback;
    glm::vec2 _force{0}; // the way of a sixtieth of a second
    double _secondsLeft = 0;
    bool _tapped = false;
};
