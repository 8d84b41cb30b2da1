#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The heading of a section in a list. Its receivers show the data as it comes.
class ChickletHeader : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource dataSource) override { return dataSource; }
};
