#pragma once

#include "core/states/MonoStateMachine.h"

// Marks an object that `MonoPooler` reuses, and tells it when it goes into its pool and comes out. The pooler adds one
// to a template that has none.
class MonoPoolable : public MonoStateMachine {
    REGISTERED;

public:
    int poolAge() const { return _poolAge; } // how often it has come out of the pool
    void returnToPool();

    virtual void didEnterPool();
    virtual void didExitPool();

    engine::Event<> onPoolEnter;
    engine::Event<> onPoolExit;
    std::string source; // the template path that names its pool

private:
    int _poolAge = 0;
};
