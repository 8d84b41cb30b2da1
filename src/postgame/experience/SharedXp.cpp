#include "postgame/experience/SharedXp.h"

#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"

using namespace engine;

REGISTER(SharedXp, MonoStateMachine) {}

Ref<SharedXp> SharedXp::Make(glm::vec3 initialPosition, glm::vec3 finalPosition, bool, float delay, Callback callback,
                             PostXPAnimation postAnim, CanvasManager::Layer layer, float sizeDelta) {
    const auto icon = SceneObject::make("sharedXp", CanvasManager::GetLayer(layer))->add<SharedXp>();
    icon->setMoveAnimation(initialPosition, finalPosition, delay, postAnim, std::move(callback), nullptr, sizeDelta);
    return icon;
}

void SharedXp::setMoveAnimation(glm::vec3, glm::vec3, float delay, PostXPAnimation post, Callback callback,
                                Callback moveCompletedCallback, float) {
    after(delay + 0.5f, this, inTurn(moveCompletedCallback, post == PostXPAnimation::Remain ? nullptr : callback));
}

void SharedXp::triggerAnimation(Callback callback) {
    after(0.7f, this, std::move(callback));
}
