#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Image;
class LayoutElement;
class Sprite;
} // namespace engine

// One piece of the upright bar beside a reward track's ladder: the stretch below one target, filled by "current" of
// "goal". The "first" is the top of the bar; the "last" is its foot, and half as high.
class ChickletFillBar : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;

private:
    engine::Ref<engine::Sprite> _topContainer;
    engine::Ref<engine::Sprite> _bottomContainer;
    engine::Ref<engine::Sprite> _topFill;
    engine::Ref<engine::Sprite> _bottomFill;
    engine::Ref<engine::Image> _fillbar;
    engine::Ref<engine::Image> _containerImage;
    engine::Ref<engine::LayoutElement> _fillContainer;

    bool _last = false;
};
