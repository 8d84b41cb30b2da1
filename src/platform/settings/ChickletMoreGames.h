#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// One of the maker's other games: its "name", "description" and "picture". A tap opens its "link".
class ChickletMoreGames : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource product) override;
    void tapOpen();
};
