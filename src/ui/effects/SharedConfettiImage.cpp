#include "ui/effects/SharedConfettiImage.h"

#include "core/creation/Creation.h"
#include "core/creation/SpriteResolution.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedConfettiImage, Component) {
    field("_confettiImage", &SharedConfettiImage::_confettiImage).required();
}

Ref<SharedConfettiImage> SharedConfettiImage::Make(const std::string &imageSource) {
    const auto piece = Helpers::create<SharedConfettiImage>("shared/sharedConfettiImage");
    piece->_confettiImage->setEnabled(false);
    Helpers::ShowSprite(piece->_confettiImage, imageSource, false, nullptr);
    return piece;
}
