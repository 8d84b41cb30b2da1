#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class User;
namespace engine {
class Image;
}

// One player in a list of the week's longest streaks; a tap opens their player card. Its row has "objectid" and
// "score", and its receivers get "avatar" (the player's id), "level" (the score in words) and "cardImage".
class ChickletStreakOfTheWeek : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource row) override;
    void tapMe();

private:
    engine::Ref<engine::Image> _avatar;
    std::shared_ptr<User> _who;
};
