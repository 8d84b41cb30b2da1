#pragma once

#include "events/schedule/EventSync.h"

namespace engine {
class Text;
}

// A badge with the number of one group's missions that wait to be claimed; hidden while there is none. That of the
// daily missions needs no code, and any other shows its number from the first change or `setCounter` on:
//
//     <MissionCounter _counter="#waiting" _missionGroupId="1"/>
//     <use template="ui/badge" name="waiting"/>
class MissionCounter : public engine::Component {
    REGISTERED;

public:
    int missionGroupId() const { return _missionGroupId; }
    void setMissionGroupId(int groupId) { _missionGroupId = groupId; }
    void setCounter() { displayNotif(_missionGroupId); }
    void displayNotif(int groupId); // nothing happens for another group than its own

    // For a seasonal event with staged missions: shows the number once the event's next mission may be unlocked, and
    // until then looks again every 30 seconds. Nothing happens without an event.
    void setCurrentEvent(EventSync::EventRef event) { _event = std::move(event); }
    void missionAvailable();

    void created() override;
    void started() override;

private:
    void autoCheckMissions() { missionAvailable(); }
    int nextStagedMission() const;

    engine::Ref<engine::SceneObject> _counter; // with a text below it
    int _missionGroupId = 0;
    engine::Ref<engine::Text> _text;
    std::shared_ptr<TickingTimer> _timer;
    EventSync::EventRef _event;
};
