#pragma once

#include "events/schedule/EventSync.h"

namespace engine {
class CanvasGroup;
class Material;
class Sprite;
} // namespace engine
class EventBanner;

// The lobby's banner. It shows the events that run or are announced in turn, each for "event_banner_speed" seconds,
// and a tap opens `ModalEvents` on the one that is shown. Without any event at its start it hides for good.
class EventBannerRotate : public MonoStateMachine {
    REGISTERED;

public:
    void started() override;
    void tapEvents();

private:
    struct StateLoading : MonoState {}; // until the first picture is there
    struct StateRotating : MonoState {};

    // One turn of the banner.
    struct EventLabel {
        EventSync::EventRef event;
        std::shared_ptr<TypeRow> theme;
        std::string banner; // empty for the default picture between ornaments
        bool started = false;

        bool operator==(const EventLabel &) const = default;
    };

    void addBanners(const EventSync::EventRef &event);
    void startBanners();
    void applyBannerDetails(EventBanner &banner, std::size_t index);
    void rotateBanner();
    void updateOnly();
    void slideToNext();
    void endOfPanelMovement(std::size_t oldIndex);
    void updateEvents(std::size_t oldIndex);

    engine::Ref<EventBanner> _activeBanner;
    engine::Ref<EventBanner> _movingBanner;
    engine::Ref<engine::Sprite> _defaultSprite;
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    engine::Ref<engine::Material> _defaultBannerMat;

    std::vector<EventLabel> _bannerSets;
    std::size_t _currentIndex = 0;
    bool _sliding = false;
};
