#pragma once

#include "engine/object/Component.h"
#include "engine/value/Value.h"

// Passes data to whatever shows it below its object.
class TieInDispatcher : public engine::Component {
    REGISTERED;

public:
    void dispatch(const engine::Value &dataSource) { _lastDataSource = dataSource; }
    const engine::Value &lastDataSource() const { return _lastDataSource; }

private:
    engine::Value _lastDataSource;
};
