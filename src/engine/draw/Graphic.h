#pragma once

#include "engine/draw/Colour.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"
#include "engine/object/Component.h"

namespace engine {

// The base of everything that is drawn on a canvas: images, texts, particles.
class Graphic : public Component {
    REGISTERED;

public:
    const Colour &colour() const { return _colour; }
    void setColour(const Colour &colour) { _colour = colour; }
    float alpha() const { return _colour.alpha; }
    void setAlpha(float alpha) { _colour.alpha = alpha; }
    // What the state of a control lays over the colour; it is neither authored nor copied.
    void setTint(const Colour &tint) { _tint = tint; }
    Colour tintedColour() const { return _colour * _tint; }
    const Ref<Material> &material() const { return _material; }
    void setMaterial(const Ref<Material> &material); // none restores the default
    // Nothing shows through it. Where it covers the whole screen, what lies behind isn't drawn.
    bool isOpaque() const { return _opaque; }
    void setOpaque(bool opaque) { _opaque = opaque; }
    virtual bool takesTaps() const { return _takesTaps; }
    void setTakesTaps(bool takesTaps) { _takesTaps = takesTaps; }

    // The mesh as it is now, built anew when the looks or the size have changed.
    const Mesh &mesh();

    void fieldsWritten() override { rebuild(); }

protected:
    // The looks have changed: the mesh is built anew before it is next drawn.
    void rebuild() { _stale = true; }
    // Fills the empty mesh for a rectangle around the pivot.
    virtual void fill(Mesh &mesh, const Rect &area) = 0;

private:
    Colour _colour;
    Colour _tint;
    Ref<Material> _material;
    bool _opaque = false;
    bool _takesTaps = true;
    bool _stale = true;
    Rect _filled;
    Mesh _mesh;
};

} // namespace engine
