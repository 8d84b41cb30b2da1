#pragma once

#include "engine/draw/Colour.h"
#include "engine/object/Component.h"
#include "ui/animation/Beat.h"

namespace engine {
class Text;
}

// A wave of colour through the text of its object, twenty letters a second: one pass paints them in `_fromColor`, the
// next in `_toColor`. The text's own colour should be white.
class CustomVertexColorizer : public engine::Component {
    REGISTERED;

public:
    void created() override;
    void started() override { paintNext(); }
    void update() override;

private:
    void paintNext();

    engine::Colour _fromColor;
    engine::Colour _toColor;

    engine::Ref<engine::Text> _textComponent;
    std::size_t _character = 0; // the next one
    int _cycleCount = 0;
    Beat _beat;
};
