#pragma once

#include "engine/object/SceneObject.h"

// The lobby's place for the promo of the seasonal event that runs. It is empty for most of the year.
class SeasonalPromoPlace : public engine::Component {
    REGISTERED;

public:
    void update() override;

private:
    engine::Ref<engine::Component> _promo;
    int _eventId = 0;   // of the promo's event
    int _checkedAt = 0; // the second of the server's clock
};
