#pragma once

#include "engine/draw/Graphic.h"

namespace engine {

// Shows a texture that is no sprite, such as a pattern of `assets/textures/` or a picture from the network. A window
// beyond the texture's edges repeats it. Without a texture it draws its plain colour.
//
//     <RawImage texture="tablecloth" window="0 0 3 3"/>
class RawImage : public Graphic {
    REGISTERED;

public:
    const Ref<Texture> &texture() const { return _texture; }
    void setTexture(const Ref<Texture> &texture);
    // The part that is shown: 0 to 1, with y up.
    const Rect &window() const { return _window; }
    void setWindow(const Rect &window);

protected:
    void fill(Mesh &mesh, const Rect &area) override;

private:
    Ref<Texture> _texture;
    Rect _window{0, 0, 1, 1};
};

} // namespace engine
