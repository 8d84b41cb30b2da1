#include "ui/lists/ChickletNavigationDot.h"

#include "engine/object/Register.h"

REGISTER(ChickletNavigationDot, MonoChicklet) {
    state<StateActive>("StateActive");
    state<StateInactive>("StateInactive");
}

TieInDataSource ChickletNavigationDot::process(TieInDataSource dataSource) {
    if (dataSource.getInt("active") == 1)
        toState<StateActive>();
    else
        toState<StateInactive>();
    return dataSource;
}
