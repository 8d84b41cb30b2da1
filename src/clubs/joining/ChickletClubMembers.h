#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;

// A member on a club's card, with the rank and this week's draws. A tap opens the member's own card.
class ChickletClubMembers : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource member) override;
    void tapMe();

private:
    std::shared_ptr<User> _who;
};
