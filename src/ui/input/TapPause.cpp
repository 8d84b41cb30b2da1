#include "ui/input/TapPause.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(TapPause, Component) {}

template <class T> static Ref<T> componentOf(SceneObject &object) {
    const auto found = object.component<T>();
    return found ? found : object.add<T>();
}

void TapPause::On(SceneObject &changed, float seconds) {
    const auto taps = componentOf<CanvasGroup>(changed);
    taps->setBlocksTaps(seconds == 0);
    Delay &end = componentOf<TapPause>(changed)->_end;
    end.cancel();
    end = after(seconds, taps.get(), [taps] { taps->setBlocksTaps(true); });
}
