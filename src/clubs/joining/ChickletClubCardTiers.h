#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A trophy on a club's card. A tap tells what it is, and how often the club has won it.
class ChickletClubCardTiers : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource trophy) override;
    void tapMe();

private:
    std::string _sprite;
};
