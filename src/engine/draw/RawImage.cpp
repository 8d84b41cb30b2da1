/*
 * Draws one quad with a freely chosen window of a texture, and makes the texture repeat when the
 * window reaches past its edges.
 */
#include "engine/draw/RawImage.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(RawImage, Graphic) {
    field("texture", &RawImage::_texture);
    field("window", &RawImage::_window);
}

void RawImage::setTexture(const Ref<Texture> &texture) {
    _texture = texture;
    rebuild();
}

void RawImage::setWindow(const Rect &window) {
    _window = window;
    rebuild();
}

void RawImage::fill(Mesh &mesh, const Rect &area) {
    mesh.begin(_texture);
    if (_texture && (_window.x < 0 || _window.y < 0 || _window.right() > 1 || _window.top() > 1))
        _texture->setRepeats(true);
    // Turns y up into y down: a window with y 0.5 and height 0.5 begins at 0, the picture's upper
    // half.
    mesh.quad(area, {_window.x, 1 - _window.top(), _window.width, _window.height});
}

} // namespace engine
