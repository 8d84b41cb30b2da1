#pragma once

#include "contract/AdPlacementId.h"
#include "engine/text/Text.h"

// The badge on the shop's button: it reads 1 while the shop has a video to watch, and is hidden otherwise.
class ShopButtonCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void setUp();
    void mark(bool video);

    engine::Ref<engine::SceneObject> _counter;
    engine::Ref<engine::Text> _text;
    int _placementId = AdPlacementId::Shop;
};
