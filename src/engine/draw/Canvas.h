#pragma once

#include "engine/object/Component.h"

#include <glm/vec2.hpp>

namespace engine {

// Everything below this object is drawn as one layer over the whole screen; without a canvas above it, an element is
// neither drawn nor tapped. Canvases with a higher order lie in front. The canvas scales its content so that the
// reference resolution fits the screen's width (match 0), its height (match 1) or a blend of both. A canvas within
// another one keeps its place there, and only lies in front or behind.
class Canvas : public Component {
    REGISTERED;

public:
    int order() const { return _order; }
    void setOrder(int order);
    glm::vec2 referenceResolution() const { return _referenceResolution; }
    void setReferenceResolution(glm::vec2 size);
    float match() const { return _match; }
    void setMatch(float match);

    float scaleFactor() const { return _scaleFactor; } // pixels a unit
    glm::vec2 size() const;                            // in units

    void created() override;
    void enabled() override;
    void disabled() override;
    void fieldsWritten() override;

    // All active canvases, from back to front; of equal order the newer one lies in front.
    static const std::vector<Ref<Canvas>> &all();
    // The screen has another size.
    static void fitAll();

private:
    void fit();

    int _order = 0;
    glm::vec2 _referenceResolution{1920, 1080};
    float _match = 1;
    float _scaleFactor = 1;
};

} // namespace engine
