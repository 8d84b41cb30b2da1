#pragma once

// Test groups of players, for whom game tables and templates differ.
class BucketTesting {
public:
    // The player's groups may have changed.
    static void AfterGetMe() {}
};
