#pragma once

#include "data/rows/MarrowenObject.h"

// A club: the data object of the type "alliance".
// Stand-in: it has its rows, and knows nothing of members, ranks or events.
class Alliance : public MarrowenObject {
public:
    using MarrowenObject::MarrowenObject;
};
