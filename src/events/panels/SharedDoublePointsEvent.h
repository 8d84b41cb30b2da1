#pragma once

#include "events/panels/EventPanel.h"

// The panel of an event that doubles the points of every game. It only tells of it, and looks the same before the
// start.
class SharedDoublePointsEvent : public EventPanel {
    REGISTERED;

protected:
    void detectState() override { showRunning(); }
    void showEvent() override { showThemeText(_eventTitle, "event_title"); }

private:
    engine::Ref<engine::Text> _eventTitle;
};
