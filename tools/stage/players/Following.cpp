#include "tools/stage/players/Following.h"

#include "engine/device/Screen.h"
#include "engine/object/Scene.h"
#include "tutorial/guides/SharedTutorialDialog.h"
#include "tutorial/guides/TutorialArrow.h"

using namespace engine;

std::optional<glm::vec2> stage::guidedPoint() {
    for (const auto &bubble : Scene::all<SharedTutorialDialog>())
        if (bubble->waitsForTap())
            return glm::vec2(Screen::size()) / 2.0f;
    for (const auto &arrow : Scene::all<Vostrand::Tutorial::TutorialArrow>())
        if (const auto rotator = arrow->object().child("rotator"); rotator && arrow->hasArrived())
            return rotator->transform().toWorld({0, 70, 0});
    return std::nullopt;
}
