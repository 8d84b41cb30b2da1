#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;

// One of the first three of a tournament that has ended, on the podium. A tap opens the winner's card.
class ChickletPastResultWinner : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource winner) override;
    void tapMe();

private:
    std::shared_ptr<User> _who;
};
