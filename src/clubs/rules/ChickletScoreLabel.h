#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Text;
}

// A line of points in the club event's rules: shows "scoreText", and stands out with "enableStyle".
class ChickletScoreLabel : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource points) override;

private:
    struct StateDefault : MonoState {};
    struct StateStyled : MonoState {};

    engine::Ref<engine::Text> _normalText;
    engine::Ref<engine::Text> _styleText;
};
