#pragma once

#include "ui/input/BaseTouchManager.h"

namespace engine {
class CanvasGroup;
}
class ICarousel;

// Turns the pages of the `ICarousel` on or above its object by a quick sideways swipe that begins in its rectangle.
// Once a drag is clearly sideways, the page takes no taps until the finger lifts. A swipe on a dialog
// that lies in front of the carousel turns nothing.
class DragPanels : public BaseTouchManager {
    REGISTERED;

public:
    void started() override;
    void disabled() override;

protected:
    void onFrame() override;

private:
    void holdPanel();
    void endTouch(const Touch &touch);
    void releasePanel();

    std::shared_ptr<Touch> _cachedTouch; // the one that is followed
    engine::Ref<ICarousel> _nav;
    engine::Ref<engine::CanvasGroup> currentPanel; // while it takes no taps
};
