#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/Component.h"

namespace engine {

class ScrollView;

// Lets a finger move a scroll bar, and with it the content. The view puts it on its bars.
class ScrollBar : public Component, public IDrag {
    REGISTERED;

public:
    void serve(const Ref<ScrollView> &view, int axis);

    void drag(PointerEvent &event) override;

private:
    Ref<ScrollView> _view;
    int _axis = 0; // 0 across, 1 up
};

} // namespace engine
