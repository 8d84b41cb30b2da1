#pragma once

#include "tools/atlas/Picture.h"

namespace atlas {

// One texture with pictures on it. Around each the outermost pixels go on for a while, so that neighbours never shine
// through, not even when the page is drawn at a quarter of its size.
class Page {
public:
    static Page holding(const Picture &picture);
    // Adds as many pages, of at most that many pixels a side, as the pictures need. Neighbours in the list come to lie
    // on the same ones.
    static void fill(const std::string &room, const std::vector<Picture *> &pictures, int side,
                     std::vector<Page> &pages);
    static bool hasRoomFor(const Picture &picture, int side);

    const std::string &name() const { return _name; } // the file's
    int width() const { return _width; }
    int height() const { return _height; }

    void write(const std::filesystem::path &folder) const;

private:
    Page(std::string name, int width, int height);

    void copy(const Picture &picture, int left, int top, int margin);

    std::string _name;
    int _width;
    int _height;
    std::vector<std::uint8_t> _pixels;
};

} // namespace atlas
