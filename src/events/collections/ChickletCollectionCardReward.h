#pragma once

#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
}

// An item of a collection that lies on a card of the table. The player finds it by playing that card.
class ChickletCollectionCardReward : public MonoChicklet {
    REGISTERED;

public:
    void setDisplay(std::string path, int collectionId, int itemId);
    // It counts among the game's finds. Its name and picture rise from the card, and what follows the game waits for
    // that. Only the first call counts.
    void animateOut();

private:
    engine::Ref<engine::Image> _image;
    std::function<void()> _callback;
    std::string _itemName;
    std::string _itemPath;
};
