#pragma once

#include "engine/object/SceneObject.h"

class CountdownLabel;
class MLDisplayBase;

// Drives the page dev/rewards: has the game server pay, tops a currency up, and shows each pop-up.
class RewardsBoard : public engine::Component {
    REGISTERED;

public:
    using Place = engine::Ref<engine::SceneObject>;

    void tapPayout(const std::string &item); // by its name in "shop_items"
    void tapMessage();
    void tapVideo();
    void tapTopUp();

    void tapValue(const Place &place);
    void tapNews(bool good);
    void tapNotAllowed(const Place &place);
    void tapBlocking();
    void tapHit(const Place &place);

    void started() override;

private:
    engine::Ref<MLDisplayBase> _offer;
    engine::Ref<MLDisplayBase> _gift;
    engine::Ref<MLDisplayBase> _refill;
    engine::Ref<CountdownLabel> _timeLeft;
};
