#pragma once

#include "engine/object/SceneObject.h"

class MLDisplay;

// The burning card that is laid on the empty table when the last round was cleared in streak mode. It shows the main
// reward of the stampede, flies it off after a second or a tap, and calls back, so that the round can end:
//
//     SharedFireModeCard::Make({}, 0, [this] { completeRound(); })->animateIn();
class SharedFireModeCard : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    static engine::Ref<SharedFireModeCard> Make(glm::vec3 position, float rotation, Callback callback);

    void make(glm::vec3 position, float rotation, Callback callback);
    void animateIn();
    void tapCard();
    void playShakeAnimation();
    void setPlayable(bool playable) { _playable = playable; }
    const engine::Ref<engine::SceneObject> &cardTransform() const { return _rectTransform; }

private:
    void animateOut();
    void raiseDust();
    void showParts(std::size_t first, bool shown);

    bool _played = false;
    bool _playable = true;
    std::size_t _flying = 0; // rewards that haven't arrived
    engine::Ref<engine::SceneObject> _rectTransform;
    engine::Ref<MLDisplay> _rewardDisplay;
    engine::Ref<engine::SceneObject> _dustAnimator;
    Callback _callback;
};
