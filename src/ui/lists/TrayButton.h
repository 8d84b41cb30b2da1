#pragma once

#include "engine/ui/Button.h"

namespace engine {
class ScrollView;
}

// A plain button in a scrolling list, such as a whole cell that can be tapped. A drag that begins on it moves the list
// and never clicks.
class TrayButton : public engine::Button, public engine::IBeginDrag, public engine::IDrag, public engine::IEndDrag {
    REGISTERED;

public:
    void beginDrag(engine::PointerEvent &event) override;
    void drag(engine::PointerEvent &event) override;
    void endDrag(engine::PointerEvent &event) override;
    void pointerClick(engine::PointerEvent &event) override;
    void submit() override;

private:
    engine::Ref<engine::ScrollView> _scrollRect; // that it was last dragged in
};
