#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// One of the dots below a carousel. It is lit when "active" in its data is 1.
class ChickletNavigationDot : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    struct StateActive : ParentState<ChickletNavigationDot> {};
    struct StateInactive : ParentState<ChickletNavigationDot> {};

    TieInDataSource process(TieInDataSource dataSource) override;
};
