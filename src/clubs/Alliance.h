#pragma once

#include "data/MarrowenObject.h"

// A club: the data object of the type "alliance".
class Alliance : public MarrowenObject {
public:
    using MarrowenObject::MarrowenObject;
};
