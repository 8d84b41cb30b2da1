#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Sprite;
}

// One of a tournament's leaders: rank, face, name, level and score. A tap opens the player's card.
class ChickletTournamentInfo : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource leader) override;
    void tapMe();

private:
    engine::Ref<engine::Sprite> accentImage; // the ground of the player's own row
};
