#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The prize of a tier. It shows the data of the tier's cell as it comes.
class ChickletTierReward : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override { return data; }
};
