/*
 * Moves child objects by factors read from their names. started collects them once, so children
 * added or renamed later aren't taken in, and pan and setPan skip layers that are gone.
 */
#include "ui/effects/Parallaxer.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(Parallaxer, Component) {
    method("pan", &Parallaxer::pan);
    method("setPan", &Parallaxer::setPan);
}

void Parallaxer::started() {
    for (SceneObject *child : object().rawChildren()) {
        const std::string_view name = child->name();
        // The number follows the first underscore: "layer2_250" gives -0.25, while "layer_sky_500"
        // is left out.
        const std::size_t underscore = name.find('_');
        if (name.starts_with("layer") && underscore != std::string_view::npos)
            if (const auto distance = convert::parseNumber(name.substr(underscore + 1)))
                _layers.emplace_back(child, float(*distance / -1000));
    }
}

void Parallaxer::pan(glm::vec3 way) {
    for (const auto &[layer, factor] : _layers)
        if (layer)
            layer->transform().setWorldPosition(layer->transform().worldPosition() + way * factor);
}

// Replaces the whole world position, where pan adds to it: for (200, 0, 0) "layer_500" goes to
// (-100, 0, 0), wherever it stood.
void Parallaxer::setPan(glm::vec3 place) {
    for (const auto &[layer, factor] : _layers)
        if (layer)
            layer->transform().setWorldPosition(place * factor);
}
