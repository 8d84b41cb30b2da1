#include "ui/input/TapPause.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(TapPause, Component) {}

static constexpr float surpriseSeconds = 0.5f;

template <class T> static Ref<T> componentOf(SceneObject &object) {
    const auto found = object.component<T>();
    return found ? found : object.add<T>();
}

void TapPause::On(SceneObject &changed) {
    const auto taps = componentOf<CanvasGroup>(changed);
    taps->setBlocksTaps(false);
    Delay &end = componentOf<TapPause>(changed)->_end;
    end.cancel();
    end = after(surpriseSeconds, taps.get(), [taps] { taps->setBlocksTaps(true); });
}
