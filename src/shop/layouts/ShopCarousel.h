#pragma once

#include "engine/input/PointerEvent.h"
#include "shop/layouts/ShopSpotlight.h"

class MonoTray;

// Highlights one entry of a row that scrolls, and goes on to its neighbours at a tap on an arrow or a swipe. It stands
// on the content of `_scrollTray`, beside a layout group. A cell is made when it is first reached; a `DimLayer` on its
// root shades it while another is highlighted.
class ShopCarousel : public ShopSpotlight {
    REGISTERED;

public:
    // Tells a carousel of the drags that begin on its object.
    class DragArea : public engine::Component,
                     public engine::IBeginDrag,
                     public engine::IDrag,
                     public engine::IEndDrag {
        REGISTERED;

    public:
        void beginDrag(engine::PointerEvent &) override {}
        void drag(engine::PointerEvent &) override {}
        void endDrag(engine::PointerEvent &event) override { onSwipe.raise(event.position.x - event.pressPosition.x); }

        engine::Event<float> onSwipe;
    };

    // Both go round the ends.
    void tapLeft() { turn(-1); }
    void tapRight() { turn(1); }
    void swipe(float distance); // in pixels to the right; stops at the ends

    void started() override;

protected:
    void fill() override;
    void moveOn() override { show(false); }

private:
    void turn(int step);
    void show(bool immediate);
    void arrangeCells();
    void scrollTo(const Cell &cell, bool immediate);
    void updateButtons();

    Cell _buttonLeft;
    Cell _buttonRight;
    bool _loop = false;   // the right arrow stays at the end
    bool _scroll = false; // swipes count
    engine::Ref<DragArea> _dragArea;
    float _swipeThreshold = 50; // pixels
    engine::Ref<MonoTray> _scrollTray;
    bool _isScrolling = false;
    int dir = 1; // in which unavailable offers are passed over
};
