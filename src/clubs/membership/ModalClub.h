#pragma once

// The club's dialog, in which cards always show their suits.
// Stand-in: it never opens.
class ModalClub {
public:
    static bool IsOpen() { return false; }
};
