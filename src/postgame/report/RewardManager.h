#pragma once

#include "data/player/CollectionItem.h"
#include "engine/object/Component.h"

#include <memory>
#include <vector>

class MarrowenML;

// Gathers the rewards that one game has brought, for its report and the panels after it. A component of the play
// context. It keeps copies: the expressions that it is given stay as they are.
class RewardManager : public engine::Component {
    REGISTERED;

public:
    using ML = std::shared_ptr<MarrowenML>;

    // Divides what fire mode pays into a main reward and gifts for the cards.
    void spiltStampedeReward(const ML &stampedeML);
    const ML &stampedeModeMainML() const { return _stampedeModeMainML; }
    const ML &stampedeModeGiftsML() const { return _stampedeModeGiftsML; }

    void collectedMainStampedeML();
    void addToStampedeML(const ML &ml);
    void addToPowerupRewardML(const ML &ml);
    void gotCollectionItem(const CollectionItem &item);

    // These are null until there is a first reward.
    const ML &totalStampedeRewardsEarned() const { return _totalStampedeRewardsEarned; }
    ML stampedeRewardsOfWin() const; // with the points that didn't lie on the cards: the server pays them for a win
    const ML &powerupRewardML() const { return _powerupRewardML; }
    const std::vector<CollectionItem> &collectionPieces() const { return _collectionPieces; }

    // JSON lists of tokens, as the report carries them.
    std::string getStampedeRewardStringWithoutXP() const;
    std::string getPowerupRewardsString() const;

private:
    ML _stampedeModeMainML;
    ML _stampedeModeGiftsML;
    ML _totalStampedeRewardsEarned;
    ML _powerupRewardML;
    std::vector<CollectionItem> _collectionPieces;
};
