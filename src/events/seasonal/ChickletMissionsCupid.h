#pragma once

#include "events/schedule/EventSync.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Button;
class Image;
class Sprite;
class Text;
} // namespace engine

// One mission of the rescue. They are played in order: the one whose turn it is waits for its hour, has the server
// unlock it, shows its progress and is claimed.
class ChickletMissionsCupid : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // Reads "typeId", "missionNumber" (from 1), "spriteId" (the stage) and "cupidEvent".
    TieInDataSource process(TieInDataSource dataSource) override;
    void detectState();
    void tapClaim();

    engine::Event<std::shared_ptr<MarrowenML>> onClaim; // with what was paid

protected:
    void onDestruction() override;

private:
    struct StateLocked : MonoState {};
    struct StateUpcoming;
    struct StateActive;
    struct StateClaim;
    struct StateClaiming;
    struct StateComplete : MonoState {};

    std::shared_ptr<MarrowenML> trigger() const;
    std::shared_ptr<MarrowenRow> ownRow() const; // null until the mission is unlocked

    std::vector<engine::Ref<engine::Sprite>> _itemSprites; // by stage
    engine::Ref<engine::Image> _sliderImage;
    engine::Ref<engine::Text> _barText;
    engine::Ref<engine::Text> _timeToGo;
    engine::Ref<engine::Button> _buttonClaim;
    int _notifId = 34;

    std::shared_ptr<TypeRow> _typeRow;
    std::shared_ptr<MarrowenML> _requires;
    std::shared_ptr<MarrowenML> _payout;
    EventSync::EventRef _cupidEvent;
    int _id = 0;
    int _spriteId = 0;
    int _missionNum = 0;
};
