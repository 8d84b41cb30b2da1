#pragma once

#include "data/rows/MarrowenObject.h"

// A club: the data object of the type "alliance".
class Alliance : public MarrowenObject {
public:
    using MarrowenObject::MarrowenObject;
};
