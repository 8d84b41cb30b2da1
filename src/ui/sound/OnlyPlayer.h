#pragma once

#include "engine/object/SceneObject.h"

// Every load of the scene brings the players of sound, music and voices along. The first of each kind is entered as the
// live one and leaves the scene's tree, so that it plays on through later loads; any other goes. True for the first.
template <class Player> bool becomeOnlyPlayer(Player &player, engine::Ref<Player> &live) {
    if (live) {
        player.object().destroy();
        return false;
    }
    live = &player;
    player.object().setParent(nullptr);
    player.object().setPersistent();
    return true;
}
