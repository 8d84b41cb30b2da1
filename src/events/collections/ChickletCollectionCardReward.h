#pragma once

#include "engine/object/Component.h"

// A piece of a collection that lies on a card of the table.
// Stand-in: no collection runs, so no card carries one.
class ChickletCollectionCardReward : public engine::Component {
public:
    void animateOut() {}
};
