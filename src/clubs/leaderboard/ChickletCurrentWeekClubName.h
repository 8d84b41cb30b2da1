#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A club in the week's standings; the player's own is marked. A tap opens its card.
class ChickletCurrentWeekClubName : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource club) override;
    void tapMe();

private:
    struct StateDefault : MonoState {};
    struct StateMe : MonoState {};
};
