#pragma once

#include "engine/object/Component.h"

// Lets a button close the dialog that it lies in: bind its click to `tapClose`.
class CloseButton : public engine::Component {
    REGISTERED;

public:
    void tapClose();
};
