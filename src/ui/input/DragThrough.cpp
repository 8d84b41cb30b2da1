#include "ui/input/DragThrough.h"

#include "engine/input/HitTest.h"
#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"

using namespace engine;

REGISTER(DragThrough, Component) {}

void DragThrough::potentialDrag(PointerEvent &event) {
    const std::vector<Ref<SceneObject>> hits = HitTest::all(event.position); // the first is this one
    for (Ref<SceneObject> above = hits.size() > 1 ? hits[1] : nullptr; above; above = above->parent())
        if (const Ref<ScrollView> list = above->component<ScrollView>(); list && list->isActive()) {
            event.drags = above;
            return list->potentialDrag(event);
        }
}
