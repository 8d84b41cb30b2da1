#pragma once

// A piece of a collection that was found on a card.
struct CollectionItem {
    int collectionID = 0;
    int collectionPieceID = 0;
};
