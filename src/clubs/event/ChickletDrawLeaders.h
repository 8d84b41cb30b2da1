#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;

// A club mate who has completed the week's collection; its data is a row of the club's "members". A tap opens the
// player's card.
class ChickletDrawLeaders : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource member) override;
    void tapMe();

private:
    Object _completionsCounter;
    std::shared_ptr<User> _who;
};
