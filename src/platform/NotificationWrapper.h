#pragma once

// Notifications that reach the player outside the game.
class NotificationWrapper {
public:
    // The kind of the notification that opened the game; 0 when there was none.
    static int LaunchNotifType() { return 0; }
};
