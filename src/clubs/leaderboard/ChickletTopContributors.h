#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;

// A club mate and the points that they have brought this week; the player is marked. A tap opens the member's card.
class ChickletTopContributors : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource member) override;
    void tapMe();

private:
    struct StateDefault : MonoState {};
    struct StateHighlight : MonoState {};

    std::shared_ptr<User> _who;
};
