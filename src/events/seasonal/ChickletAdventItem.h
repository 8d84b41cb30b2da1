#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class ServerRequest;

namespace engine {
class Image;
class Material;
class Sprite;
class Text;
} // namespace engine

// One day of the advent calendar, with its item. The dialog gives it title, picture and state; the item itself comes
// from the server, with the day's first request.
class ChickletAdventItem : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource dataSource) override { return dataSource; }
    void setName(const std::string &month, int day);
    void setImage(const engine::Ref<engine::Sprite> &sprite);

    void tapChicklet();
    void tapCollectButton() {}
    void tapCollectedState();
    void tapUpcomingState();
    // For an answer that hands the item over and names a row of "chance_drops".
    void afterCollect(const ServerRequest &request);

    engine::Event<> onTapped; // after that

private:
    struct StateActive;
    struct StateCollected;
    struct StateUpcoming;
    struct StateNext;

    void setLook(bool isToday, bool isOpen);

    engine::Ref<engine::Text> _titleText;
    engine::Ref<engine::Image> _item;
    engine::Ref<engine::Image> _background;
    engine::Ref<engine::Material> _grayscaleMat;
    engine::Ref<engine::Text> _timeToGo;
    int _next = 0; // when the next item comes
    int _groupId = 1;
};
