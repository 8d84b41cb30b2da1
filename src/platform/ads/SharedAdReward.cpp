/*
 * Registers the component and, when it starts, sets its object's canvas layer to UI.
 */
#include "platform/ads/SharedAdReward.h"

#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

REGISTER(SharedAdReward, Component) {}

void SharedAdReward::started() {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::UI);
}
