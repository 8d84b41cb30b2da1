#include "game/powerups/CoverableButtons.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "engine/object/Waiting.h"

REGISTER(CoverableButtons, engine::Component) {}

void CoverableButtons::lockUI() {
    ++_locks;
    object().component<engine::CanvasGroup>()->setBlocksTaps(false);
}

void CoverableButtons::unlockUI() {
    constexpr float hasteSeconds = 0.9f;
    after(hasteSeconds, this, [this] { object().component<engine::CanvasGroup>()->setBlocksTaps(--_locks == 0); });
}
