#pragma once

#include "data/player/CollectionItem.h"
#include "engine/object/Waiting.h"

#include <vector>

// Shows after a win what the pieces found have added to a collection.
// Stand-in: it shows nothing, and is done in the next frame.
class SharedCollectionRewards {
public:
    static void Make(int /*eventSubType*/, const std::vector<CollectionItem> & /*pieces*/,
                     std::function<void()> callback) {
        engine::nextFrame(std::move(callback));
    }
};
