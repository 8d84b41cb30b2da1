#include "ui/effects/SharedPopcorn.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/creation/PlayerPicture.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedPopcorn, Component) {}

static std::shared_ptr<User> knownOrMe(const std::string &userId) {
    const auto me = Game::Me();
    const auto user = me ? me->authority().get<User>(userId) : nullptr;
    return user && user->defaultRow() ? user : me;
}

Ref<SharedPopcorn> SharedPopcorn::Make(const std::string &userId) {
    const auto popcorn = Helpers::create<SharedPopcorn>("shared/sharedPopcorn");
    TransformExtensions::SetCanvasLayer(popcorn->object(), CanvasManager::Layer::TopMost);
    if (const auto user = knownOrMe(userId)) {
        TieInDataSource player(user->defaultRow());
        player.set("image", Helpers::imageURL(user));
        if (user->name() == "0") // how a row reads that has none
            player.set("name", "");
        popcorn->object().component<TieInDispatcher>()->dispatch(player);
    }
    return popcorn;
}
