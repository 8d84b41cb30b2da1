#pragma once

#include "engine/text/Text.h"

// A word that rises from a place on the screen and goes. The more intense, the larger and redder it grows.
class SharedTextPlaceable : public engine::Component {
    REGISTERED;

public:
    // With 0 it stays white and keeps its size; with 25 it is all red and nearly three times as large.
    static engine::Ref<SharedTextPlaceable> Make(std::string_view text, glm::vec3 position, float intensity);

private:
    engine::Ref<engine::Text> _text;
    engine::Ref<engine::Material> _redLook; // for a word that ends redder than white
};
