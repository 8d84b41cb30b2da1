#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Text;
}

// The badge that counts the friends on the social network who can still be sent a gift. What it has learnt holds for
// all such badges until the game ends: the friends are fetched once, the recipients again after each sending.
class FacebookGiftCounter : public engine::Component {
    REGISTERED;

public:
    // Hides the badge unless the count is above 0.
    static void Show(engine::SceneObject &badge, engine::Text &text, int count);

    int lastCount() const { return _lastCount; }
    void created() override;

private:
    void calculate();

    engine::Ref<engine::SceneObject> _counter;
    engine::Ref<engine::Text> _counterText;
    int _lastCount = 0;
};
