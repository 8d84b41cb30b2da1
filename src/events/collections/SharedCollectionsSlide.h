#pragma once

#include "data/player/CollectionItem.h"
#include "engine/motion/Sequence.h"
#include "engine/object/SceneObject.h"
#include "events/collections/Collection.h"

namespace engine {
class Image;
class Text;
} // namespace engine
class ChickletCollectionItem;
class MonoTray;

// Slides a collection in from the right as it was before the game, flies each item found into its cell, and leaves. The
// server has credited them already.
class SharedCollectionsSlide : public engine::Component {
    REGISTERED;

public:
    // `itemsCollected` has one cell for each piece, and these fly. It calls back when it begins to leave; without
    // pieces at once, and then gives null.
    static engine::Ref<SharedCollectionsSlide> Make(int eventSubType, std::vector<CollectionItem> pieces,
                                                    const engine::Ref<MonoTray> &itemsCollected,
                                                    std::function<void()> callback);

private:
    void showTheme(int theme);
    void showItems(const Collection &collection);
    void slideIn();
    void afterSlideIn();
    engine::Sequence fly(const engine::Ref<engine::SceneObject> &flyer,
                         const engine::Ref<ChickletCollectionItem> &target);
    void slideOut();

    engine::Ref<engine::Image> _promoImage;
    engine::Ref<engine::Image> _banner; // may be null
    engine::Ref<engine::Text> _eventTitle;
    engine::Ref<MonoTray> _collectionPiecesGrid;
    engine::Ref<engine::SceneObject> _panel;
    std::vector<CollectionItem> _collectionPieces;
    std::function<void()> _onComplete;
    engine::Ref<MonoTray> _itemsCollected;
    std::vector<Collection::Item> _collectionItemRows; // by id, like the cells
};
