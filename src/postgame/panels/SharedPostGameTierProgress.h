#pragma once

#include "engine/object/Component.h"
#include "server/requests/ServerRequest.h"

class TierStanding;
namespace engine {
class Image;
class Text;
} // namespace engine

// Shows how much closer a win has brought the tournament's next tier, after the emblem of a tier that it has just
// reached. It plays by itself, goes, and calls back.
class SharedPostGameTierProgress : public engine::Component {
    REGISTERED;

public:
    // From the answer to the report of a win. For a player who is in no tier it calls back at once, and gives null.
    static engine::Ref<SharedPostGameTierProgress> Make(const ServerRequest::Ref &req, std::function<void()> callback);

private:
    void showGoal(const TierStanding &standing);
    void showNewTier(const TierStanding &standing);
    void showNextTier();
    void fillProgressBar();
    void animateOut();
    void done();

    engine::Ref<engine::Text> _newTierName;
    engine::Ref<engine::Image> _newTierEmblem;
    engine::Ref<engine::SceneObject> _newTierArea;
    engine::Ref<engine::Image> _progress;
    engine::Ref<engine::Image> _tierEmblem;
    engine::Ref<engine::Text> _helperText;
    engine::Ref<engine::SceneObject> _background;
    std::function<void()> _callback;
    float _progressPercent = 1;
};
