#pragma once

#include "engine/object/Component.h"

// Hands the queue and the carousel of the page dev/offers what they shall show.
class OffersBoard : public engine::Component {
    REGISTERED;

public:
    void started() override;
};
