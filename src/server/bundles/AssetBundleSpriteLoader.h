#pragma once

#include "engine/draw/Image.h"

// Shows an image's picture as the game's present skin has it. A skin is a bundle; it names the picture by the object
// and the picture that the template gives it, such as "buttonPlay/buttonGreen".
class AssetBundleSpriteLoader : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    engine::Ref<engine::Image> _image; // none for the one on the same object
};
