#pragma once

#include "engine/draw/Image.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class InputField;
}

// One emoji in the picker. A tap appends it to the field that its data has as "input".
class ChickletEmoji : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void updateSprite(const engine::Ref<engine::Sprite> &sprite); // null hides the cell
    void tapEmoji();

private:
    engine::Ref<engine::Image> _image;
    engine::Ref<engine::InputField> _inputField;
};
