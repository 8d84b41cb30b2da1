#pragma once

// Test groups of players, for whom game tables and templates differ.
// Stand-in: nobody is in a group.
class BucketTesting {
public:
    // The player's groups may have changed.
    static void AfterGetMe() {}
};
