#pragma once

#include "ui/binding/TieInDataSource.h"

// A cell or dialog that sets itself up from the data that the `TieInDispatcher` on its object is given, before any
// receiver sees it:
//
//     TieInDataSource ChickletPrize::process(TieInDataSource data) {
//         data.set("isNew", data.getInt("seen") == 0);
//         return data;
//     }
class IDispatchInterceptor {
public:
    // Returns what the receivers shall show: the same data source, as a rule with overrides, or another.
    virtual TieInDataSource process(TieInDataSource dataSource) = 0;

protected:
    ~IDispatchInterceptor() = default;
};
