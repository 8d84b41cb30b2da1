#pragma once

#include "engine/draw/CanvasGroup.h"
#include "ui/text/PolishingTextTween.h"

// A number that follows an expression's progress and is only seen while that is above 0, such as the badge on a button.
class PolishingMLCounter : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void refresh();

    std::string mml;
    engine::Ref<engine::CanvasGroup> _container;
    engine::Ref<PolishingTextTween> _text;

    FollowedExpression _mml;
    bool _visible = false;
    engine::Tween _fading;
};
