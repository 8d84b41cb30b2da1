#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;

// The face of a friend on the tier that the friend is in. A tap opens the friend's card.
class ChickletTierFriends : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapMe();

private:
    std::shared_ptr<User> _who;
};
