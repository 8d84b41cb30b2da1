#include "tools/stage/players/Shooter.h"

#include "engine/device/Screen.h"
#include "engine/object/Scene.h"
#include "postgame/minigames/SharedQuickDrawMovingTarget.h"
#include "tests/support/Driver.h"

using namespace engine;

namespace stage {

bool Shooter::shoot(float offCentre, double seconds) {
    const auto takeAim = [&] {
        for (const auto &target : Scene::all<SharedQuickDrawMovingTarget>())
            if (const float x = target->object().transform().localPosition().x;
                target != _last && x > 0 && x < offCentre) {
                _last = target;
                return true;
            }
        return false;
    };
    if (!_driver.stepUntil(takeAim, seconds))
        return false;
    _driver.tap(glm::vec2(Screen::size()) / 2.0f);
    return true;
}

} // namespace stage
