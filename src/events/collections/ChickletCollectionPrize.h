#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
}

// The picture of an item that a game has brought. Its data's "type" is a row of "collection_items".
class ChickletCollectionPrize : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;

private:
    engine::Ref<engine::Image> _collectionItem;
};
