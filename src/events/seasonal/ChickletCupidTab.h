#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Sprite;
} // namespace engine

// Shows whether one stage of the rescue is done, under way or still to come. It takes no taps.
class ChickletCupidTab : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // Reads "spriteId" (its stage) and "groupId".
    TieInDataSource process(TieInDataSource dataSource) override;
    void detectState();

private:
    struct StateActive : MonoState {};
    struct StateInactive : MonoState {};
    struct StateComplete : MonoState {};

    std::vector<engine::Ref<engine::Sprite>> _tabSprites; // by stage
    engine::Ref<engine::Image> _tabImage;
    int _cupidEventGroupId = 0;
    int _tabId = 0;
    int _stage = 0; // the player's
};
