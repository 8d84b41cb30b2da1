/*
 * Takes the blue out of its image's colour at once, leaving red, green and alpha as they are. The
 * base's fade isn't called.
 */
#include "ui/scenery/SharedBackgroundFast.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedBackgroundFast, SharedBackground) {
    field("_image", &SharedBackgroundFast::_image).required();
}

void SharedBackgroundFast::stampedeBegin() {
    Colour colour = _image->colour();
    colour.blue = 0;
    _image->setColour(colour);
}
