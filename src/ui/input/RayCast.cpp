#include "ui/input/RayCast.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/Graphic.h"
#include "engine/object/Scene.h"
#include "ui/canvas/ObjectLayer.h"

using namespace engine;

std::vector<RayCast::Hit> RayCast::All(glm::vec2 screenPoint, int layerMask) {
    std::vector<Hit> hits;
    for (const Ref<Graphic> &graphic : Scene::all<Graphic>()) {
        SceneObject &object = graphic->object();
        const Transform &place = object.transform();
        if (graphic->isEnabled() && graphic->takesTaps() && !object.componentAbove<Canvas>() &&
            ObjectLayer::IsIn(object, layerMask) && place.containsScreenPoint(screenPoint))
            hits.push_back({&object, place.toWorld(glm::vec3(place.screenToLocal(screenPoint), 0))});
    }
    std::ranges::stable_sort(hits, {}, [](const Hit &hit) { return hit.point.z; });
    return hits;
}

RayCast::Hit RayCast::First(glm::vec2 screenPoint, int layerMask, float reach) {
    const std::vector<Hit> hits = All(screenPoint, layerMask);
    return !hits.empty() && hits.front().point.z <= reach ? hits.front() : Hit();
}
