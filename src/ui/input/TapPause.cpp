#include "ui/input/TapPause.h"

#include "engine/base/Time.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"

#include <algorithm>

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

void TapPause::UntilRest(SceneObject &button) {
    componentOf<CanvasGroup>(button)->setInteractable(false);
    componentOf<TapPause>(button)->_restsUntil = Time::game() + costly;
}

void TapPause::lateUpdate() {
    if (!_restsUntil)
        return;
    const auto isHere = [this](const Touch &touch) { return object().transform().containsScreenPoint(touch.position); };
    if (std::ranges::any_of(Input::touches(), isHere))
        return UntilRest(object());
    if (Time::game() < *_restsUntil)
        return;
    _restsUntil.reset();
    componentOf<CanvasGroup>(object())->setInteractable(true);
}
