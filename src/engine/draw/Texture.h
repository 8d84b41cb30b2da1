#pragma once

#include "engine/object/Object.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace engine {

// A picture's pixels, eight bits a channel, top row first.
struct Pixels {
    int width = 0;
    int height = 0;
    int channels = 4; // 4 colour with alpha, not premultiplied; 1 distance or alpha alone
    std::vector<std::uint8_t> bytes;

    // From a PNG or JPEG file, on any thread. Throws for any other, and, before it unpacks anything, for one of more
    // pixels than that, with a side that a graphics card may refuse, or that would take far longer than its pixels do.
    static Pixels decode(std::string_view file, int mostPixels = 4096 * 4096);
    std::vector<std::uint8_t> encodePng() const;
};

// A picture that can be drawn. Belongs to the resources when it came from there; whoever made it from pixels destroys
// it. The graphics card gets it when it is first drawn, and again after the card has lost everything.
class Texture : public Object {
    REGISTERED;

public:
    // Hands over the rows from the top, some at a time: a whole page at once would need fresh memory for all of it.
    using Take = std::function<void(const Pixels &rows)>;
    using Read = std::function<void(const Take &take)>;

    // PNG or JPEG; none when it can't be read, which is then reported.
    static Ref<Texture> decode(std::string_view file);
    static Ref<Texture> make(Pixels pixels);
    // A picture of a known size that is read only when it is needed, and isn't kept beside the card's copy. The card
    // gives it up again when it needs the room for newer ones. Its colours come premultiplied.
    static Ref<Texture> makeLater(int width, int height, Read read);

    ~Texture() override;

    void destroy();
    int width() const { return _width; }
    int height() const { return _height; }

    // Beyond its edges the picture begins anew. Otherwise its outermost pixels go on.
    void setRepeats(bool repeats);

    // Fills a part that nothing on the screen shows yet, for pictures that grow such as the one of all glyphs.
    void write(int x, int y, const Pixels &pixels);
    Pixels read() const;
    // Each new pixel is the average of the old ones that it covers.
    Ref<Texture> resized(int width, int height) const;
    std::vector<std::uint8_t> encodePng() const;

    // The card's name for it; what the card doesn't have yet is sent first. For the renderer alone.
    unsigned name();
    // The screen is drawn. Of the pictures that can be read again, those drawn longest ago leave the card while they
    // take too much of its memory; what is on the screen stays. For the renderer alone.
    static void finishDrawing();

private:
    struct Area {
        int left = 0, top = 0, right = 0, bottom = 0;
        bool empty() const { return left >= right; }
    };

    bool isOnCard() const;
    void leaveCard();
    void applyRepeats() const;
    int levels() const;
    void makeName();
    void send();
    void send(int left, int top, const Pixels &part, int level = 0);

    int _width = 0;
    int _height = 0;
    int _channels = 4;
    bool _repeats = false;
    Pixels _pixels; // empty when they are read again instead
    Read _read;
    Area _changed; // what the card doesn't have yet
    unsigned _name = 0;
    int _context = 0; // the life of the graphics context that the name belongs to
    std::uint64_t _lastDrawing = 0;
};

} // namespace engine
