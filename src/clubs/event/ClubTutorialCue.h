#pragma once

#include "engine/object/Component.h"

class Tutorial;

// Starts "tutorial_club" the first time that the club's screen, on which it stands, waits for the player: after the
// friendly draws and the club's news. The tutorial goes with the screen.
class ClubTutorialCue : public engine::Component {
    REGISTERED;

public:
    // For the tutorial's `Goto`: 1 when a card can be drawn now, else 0.
    static int canDraw();
    // The screen waits for the player, and the chat doesn't lie over it.
    bool isScreenFree() const;

    void started() override;
    void update() override;
    void destroyed() override { endTutorial(); }

private:
    void endTutorial();

    engine::Ref<Tutorial> _tutorial;
};
