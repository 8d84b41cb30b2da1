/*
 * Creates the frame, puts it on the UI canvas layer and sends it to the back, so that the bars
 * stay above it.
 */
#include "editor/table/SharedLevelEditorSafeZone.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"

REGISTER(SharedLevelEditorSafeZone, engine::Component) {}

engine::Ref<SharedLevelEditorSafeZone> SharedLevelEditorSafeZone::Make() {
    const auto frame = Helpers::create<SharedLevelEditorSafeZone>("shared/sharedLevelEditorSafeZone");
    TransformExtensions::SetCanvasLayer(frame->object(), CanvasManager::Layer::UI);
    frame->object().toBack();
    return frame;
}
