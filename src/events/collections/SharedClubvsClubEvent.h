#pragma once

#include "events/panels/EventPanel.h"

namespace engine {
class Button;
}

// The panel of an event between clubs, which is played on the club's screen. It only tells of it, and its button leads
// to the player's club or to the search for one.
class SharedClubvsClubEvent : public EventPanel {
    REGISTERED;

public:
    void tapClub();

protected:
    void detectState() override { showRunning(); }
    void showEvent() override;

private:
    engine::Ref<engine::Text> _eventTitle;
    engine::Ref<engine::Button> _clubButton;
    Object _clubsLocked; // stands in its place
};
