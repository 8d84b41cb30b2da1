#pragma once

#include "data/player/CollectionItem.h"
#include "engine/object/SceneObject.h"

#include <functional>
#include <vector>

namespace engine {
class Image;
class Text;
} // namespace engine
class MonoTray;

// Shows after a win the items that the game has brought for one collection, and has a `SharedCollectionsSlide` sort
// them in. It waits for no tap, and stays, shrunk to nothing, until the scene changes.
class SharedCollectionRewards : public engine::Component {
    REGISTERED;

public:
    // Pieces of other collections are left out. The callback runs once, when all is over.
    static engine::Ref<SharedCollectionRewards> Make(int eventSubType, const std::vector<CollectionItem> &pieces,
                                                     std::function<void()> callback);

private:
    void step1();
    void step2();
    void slide();
    void finish();

    engine::Ref<engine::Image> _burst;
    engine::Ref<MonoTray> _itemsCollected;
    engine::Ref<engine::SceneObject> _background;
    engine::Ref<engine::Text> _eventTitle;
    engine::Ref<engine::Image> _shade;
    std::vector<CollectionItem> _collectionPieces;
    int _eventSubType = 0;
    std::function<void()> _onComplete;
};
