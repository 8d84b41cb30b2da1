#pragma once

#include "engine/draw/Graphic.h"
#include "engine/draw/Sprite.h"
#include "engine/layout/ILayoutElement.h"

namespace engine {

// How a picture fills its rectangle.
enum class ImageKind {
    Automatic,        // nine-slice when the picture has borders, otherwise simple
    Simple,           // stretched as a whole
    NineSlice,        // only what lies between the borders is stretched
    Tiled,            // repeated in its natural size, from the lower left corner
    FilledHorizontal, // the part on the left
    FilledVertical,   // the part at the bottom
    FilledRadial,     // clockwise from the top
};

// Shows a sprite; without one, the plain colour.
class Image : public Graphic, public ILayoutElement {
    REGISTERED;

public:
    const Ref<Sprite> &sprite() const { return _sprite; }
    void setSprite(const Ref<Sprite> &sprite);
    ImageKind kind() const { return _kind; }
    void setKind(ImageKind kind);
    float fillAmount() const { return _fillAmount; }
    void setFillAmount(float amount); // of the filled kinds, from 0 to 1
    bool keepsAspect() const { return _keepAspect; }
    void setKeepAspect(bool keep);
    // Gives the rectangle the picture's own size.
    void setNativeSize();

    float preferredWidth() const override;
    float preferredHeight(float width) const override;
    void fieldsWritten() override;

protected:
    void fill(Mesh &mesh, const Rect &area) override;

private:
    Rect place(const Rect &area) const;

    Ref<Sprite> _sprite;
    ImageKind _kind = ImageKind::Automatic;
    float _fillAmount = 1;
    bool _keepAspect = false;
};

} // namespace engine
