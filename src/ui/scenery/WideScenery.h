#pragma once

#include "engine/object/Component.h"

// For scenery that would end before the edges of a very wide screen, such as a long window. There it grows about its
// pivot until it reaches both, as a whole or only sideways.
class WideScenery : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void reachTheEdges();

    bool _onlySideways = false;
};
