// What lies on the cards of each round beside the chest: coins, and pieces of the running collections.
#include "core/values/Chance.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/PlayArea.h"

void PlayState::layOutRewards() {
    if (!_coinSpread.empty()) {
        _playArea->addCoins(_coinSpread.front());
        _coinSpread.pop_front();
    }
    if (collectionData.isList() && _canDistributeCollectionItems)
        collectionEventSetUp();
}

// The last round gets all pieces that are left, as far as it has cards.
void PlayState::collectionEventSetUp() {
    const int left = int(existingCollectionIDs.size());
    int count = _currentRound == _rounds - 1 || left == 0 ? left : Helpers::Random(0, left);
    for (const auto &card : _playArea->getRandomPlayCards(false)) {
        if (count-- == 0)
            break;
        _sharedObjectManager->sharedPowerupUI()->spawnCollectionItem(existingCollectionIDs.back().collectionPieceID,
                                                                     card);
        existingCollectionIDs.pop_back();
    }
}
