#pragma once

#include "engine/object/Component.h"

// Measures the player's first A/B test by its rows of "bucket_test_metrics": every 30 seconds it tells the server which
// of them differ from what that holds in the personal "bt_m0", "bt_m1"… The first one to start begins this for the
// whole process, and it goes on with whoever signs in. It stands on the lobby's context.
class BucketTestingSync : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
