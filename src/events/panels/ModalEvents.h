#pragma once

#include "engine/draw/Colour.h"
#include "events/schedule/EventSync.h"
#include "ui/input/ICarousel.h"
#include "ui/modals/MonoModal.h"

namespace engine {
class Button;
class Material;
class Sprite;
} // namespace engine
class EventBanner;
class EventPanel;

// The dialog of the live events: a carousel with an `EventPanel` for each one that runs or is announced, under its
// banner. It keeps the panels with which it opened.
class ModalEvents : public MonoModal, public ICarousel {
    REGISTERED;

public:
    // Opens on that event's panel; with 0, or when it has none, on the first.
    static engine::Ref<ModalEvents> Make(int eventId);
    // Reads the templates of the dialog and its panels, each in a frame of its own, so that opening only copies them.
    static void ReadAhead(const engine::Owner &owner);
    // Closes the dialog, if it is open.
    static void CloseOpen() { CloseModalsOfType<ModalEvents>(); }

    Object panelInFront() const override;
    void dragTap(SwipeDirection swipe) override { toPanel(swipe == SwipeDirection::Left ? 1 : -1); }
    void tapLeft() { toPanel(-1); }
    void tapRight() { toPanel(1); }
    void close() override;

private:
    void make(int eventId);
    void addPanel(const EventSync::EventRef &event);
    void activatePanel(std::size_t index);
    void dress(EventBanner &banner, const EventPanel &panel) const;
    void eventStartUpdate();
    void toPanel(int step);
    void endOfPanelMovement(std::size_t oldIndex, std::size_t newIndex);
    void setSwitching(bool switching);

    engine::Ref<EventBanner> _currentBanner;
    engine::Ref<EventBanner> _movingBanner; // slides in with the next panel
    engine::Colour _dim;                    // of the banner of an event that hasn't started
    engine::Ref<engine::Button> _buttonLeft;
    engine::Ref<engine::Button> _buttonRight;
    Object _content;
    Object _noEvents;
    engine::Ref<engine::Sprite> _defaultSprite;
    engine::Ref<engine::Material> _defaultBannerFont;

    std::vector<engine::Ref<EventPanel>> _panels;
    std::size_t _currentIndex = 0;
    bool _switching = false;
};
