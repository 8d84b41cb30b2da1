#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class Text;
} // namespace engine

// One item of a collection, with how many the player has of how many it takes.
class ChickletCollectionItem : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    // The data of a cell for that row of "collection_items".
    static TieInDataSource DataOf(const TypeRow &item, int amount);

    TieInDataSource process(TieInDataSource data) override;
    void updateAmount(int amount); // adds to the count

    // For a turn-in: the cell fades piece by piece, and comes back with what is left.
    void hideAmount();
    void fadeBackground();
    void fadeItem();
    void resetChicklet();

    Object ownedState; // null unless `process` found the item owned

private:
    struct StateMissing : MonoState {};
    struct StateOwned : MonoState {};

    void showAmount();
    engine::Ref<engine::Image> background() const;

    engine::Ref<engine::Image> _missingSprite;
    engine::Ref<engine::Image> _obtainedSprite;
    engine::Ref<engine::Text> _amount;
    int _amountRequired = 0;
    int _currentAmount = 0;
};
