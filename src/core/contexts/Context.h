#pragma once

#include "core/contexts/Game.h"

// Marks the root object of a screen context. The context's services are components beside it.
class Context : public engine::Component {
    REGISTERED;

public:
    // The live context's service of that class; none when it has none.
    template <class T> static engine::Ref<T> Get() { return Game::Context<T>(); }
};
