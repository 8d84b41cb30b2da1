#pragma once

#include "core/states/Hook.h"
#include "engine/object/SceneObject.h"

// Opens the level-up dialog when experience that is collected in the lobby reaches the next level, once for each level,
// and lets Play wait for it. A level that the server didn't grant waits for the next visit. It stands on the main
// context, beside the `MainQueue`, which sees to the levels that were reached before the visit.
class LevelUpListener : public engine::Component {
    REGISTERED;

public:
    bool isPending() const { return _pending; } // a dialog is open or about to open

    void started() override;

private:
    void xpChange();
    void showWhenFree();
    void doLevelUp();
    void closed(int levelBefore);

    bool _pending = false;
    bool _refused = false;
    Hook::Ref _hook; // of a tap on Play
};
