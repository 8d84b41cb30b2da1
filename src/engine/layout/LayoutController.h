#pragma once

#include "engine/object/Component.h"

namespace engine {

// A component that gives its object a size, or the object's children their places. The layout calls it when something
// that this depends on may have changed.
class LayoutController : public Component {
    REGISTERED;

public:
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void fieldsWritten() override { changed(); }

protected:
    // Its settings are other ones.
    void changed();
    template <class T> void change(T &setting, const T &value) {
        if (setting == value)
            return;
        setting = value;
        changed();
    }

private:
    friend class Layout;

    virtual void arrange() = 0;
    // Something below has changed.
    virtual void forgetMeasures() {}

    bool _waits = false; // for its turn
};

} // namespace engine
