#pragma once

#include "engine/object/SceneObject.h"

#include <memory>

class PlayCard;

// Flies a piece of a collection from the power-up panel onto a card of the table.
// Stand-in: no collection runs, and nothing flies.
class SharedCollectionDistribute {
public:
    static void Make(int /*itemID*/, const std::shared_ptr<PlayCard> & /*card*/,
                     const engine::Ref<engine::SceneObject> & /*parent*/) {}
};
