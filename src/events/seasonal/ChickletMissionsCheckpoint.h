#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Sprite;
} // namespace engine

// The mark of one mission on the rescue's progress bar. It lights up once the mission is claimed.
class ChickletMissionsCheckpoint : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // Reads "missionNumber" (from 1) and "spriteId" (the stage).
    TieInDataSource process(TieInDataSource dataSource) override;
    void detectState();

private:
    struct StateClaimed : MonoState {};
    struct StateUnclaimed : MonoState {};

    std::vector<engine::Ref<engine::Sprite>> _claimedSprites; // both by stage
    std::vector<engine::Ref<engine::Sprite>> _unclaimedSprites;
    engine::Ref<engine::Image> _claimedImage;
    engine::Ref<engine::Image> _unclaimedImage;
    int _spriteId = 0;
    int _missionNumber = 0;
};
