#pragma once

#include "engine/object/SceneObject.h"

namespace engine {
class Text;
}

// The badge that counts the prizes for bringing friends that wait to be claimed.
class ReferralRewardCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;
    void started() override;

private:
    void setTo(int count);

    engine::Ref<engine::SceneObject> _counter;
    engine::Ref<engine::Text> _text;
};
