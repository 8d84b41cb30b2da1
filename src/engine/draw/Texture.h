#pragma once

#include "engine/object/Object.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// A picture's pixels, eight bits a channel, top row first.
struct Pixels {
    int width = 0;
    int height = 0;
    int channels = 4; // 4 colour with alpha, not premultiplied; 1 distance or alpha alone
    std::vector<std::uint8_t> bytes;
};

// A picture in the graphics card's memory. Belongs to the resources when it came from there; whoever made it from
// pixels destroys it.
class Texture : public Object {
    REGISTERED;

public:
    // PNG or JPEG; none when it can't be read.
    static Ref<Texture> decode(std::string_view file);
    static Ref<Texture> make(const Pixels &pixels);

    ~Texture() override;

    void destroy();
    int width() const { return _width; }
    int height() const { return _height; }
    unsigned name() const { return _name; } // the card's name for it

    // Replaces a part, for pictures that grow such as the one of all glyphs.
    void write(int x, int y, const Pixels &pixels);
    Pixels read() const;
    Ref<Texture> resized(int width, int height) const;
    std::vector<std::uint8_t> encodePng() const;

private:
    int _width = 0;
    int _height = 0;
    int _channels = 4;
    unsigned _name = 0;
};

} // namespace engine
