#pragma once

#include "events/schedule/EventSync.h"

class MissionCounter;
class SharedAnimatedCupid;

// The lobby's way to the rescue: a small Cupid as the player's stage has him, with the badge of that stage's missions.
// Before the player has joined, it opens the introduction.
class SharedCupidPromo : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedCupidPromo> Make();

    void tapLobbyPromo();
    void started() override;

private:
    void setupCupid();
    void setupNotif();

    engine::Ref<engine::SceneObject> _cupidSpawn;
    engine::Ref<MissionCounter> _missionCounter;
    engine::Ref<SharedAnimatedCupid> _animatedCupid;
    EventSync::EventRef _cupidEvent;
    int _iteration = 0; // stages claimed
};
