/*
 * Packs pictures into large pages of four bytes a pixel and writes them compressed. fill() tries
 * layouts with Shelves, closes a page when the next picture would make it too high, and tells each
 * picture its page and place. A picture without room on a shared page can get one of its own
 * through holding(). Margins repeat the pictures' edges, so that neighbours don't bleed into each
 * other when scaled.
 */
#include "tools/atlas/Page.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <zstd.h>

namespace atlas {

namespace {
constexpr int margin = 4; // also what places are rounded to, so that smaller versions of the page stay sharp

// Up to the next multiple of the margin: 12 stays 12, and 13 becomes 16.
int rounded(int length) {
    return (length + margin - 1) / margin * margin;
}

// The highest pictures first, side by side until a row is full.
struct Shelves {
    struct Place {
        Picture *picture;
        int x, y;
    };

    // Pictures of 30 by 30 take 32 + 8 = 40 each way. With a side of 100 two share a row, and the
    // third starts a new one at y = 40. Only the width is limited here; the caller checks the
    // height.
    Shelves(std::vector<Picture *> pictures, int side) {
        // The first of a row is its highest, so no later one reaches into the next row. Being
        // stable, the sort keeps the given order among equal heights.
        std::ranges::stable_sort(pictures, std::greater(), &Picture::height);
        int x = 0, y = 0;
        for (Picture *picture : pictures) {
            const int across = rounded(picture->width()) + 2 * margin, up = rounded(picture->height()) + 2 * margin;
            if (x + across > side) {
                x = 0;
                y = height;
            }
            places.push_back({picture, x + margin, y + margin});
            x += across;
            width = std::max(width, x);
            height = std::max(height, y + up);
        }
    }

    std::vector<Place> places;
    int width = 0;
    int height = 0;
};
} // namespace

Page::Page(std::string name, int width, int height)
    : _name(std::move(name)), _width(width), _height(height), _pixels(std::size_t(width) * std::size_t(height) * 4) {}

Page Page::holding(const Picture &picture) {
    std::string name = picture.name();
    std::replace(name.begin(), name.end(), '/', '.');
    Page page(name + ".page", picture.width(), picture.height());
    page.copy(picture, 0, 0, 0);
    return page;
}

// Must hold for each picture given to fill(). With a side of 2048, a length of 2040 just fits, and
// 2041 is rounded up to 2044 and doesn't.
bool Page::hasRoomFor(const Picture &picture, int side) {
    return rounded(std::max(picture.width(), picture.height())) + 2 * margin <= side;
}

void Page::fill(const std::string &room, const std::vector<Picture *> &pictures, int side, std::vector<Page> &pages) {
    int number = 0;
    std::vector<Picture *> together;
    const auto finish = [&] {
        const Shelves shelves(together, side);
        Page page(room + '.' + std::to_string(++number) + ".page", shelves.width, shelves.height);
        for (const Shelves::Place &place : shelves.places) {
            // The page is added after this loop, so the present number of pages is its index.
            place.picture->setPlace(pages.size(), place.x, place.y);
            page.copy(*place.picture, place.x, place.y, margin);
        }
        pages.push_back(std::move(page));
    };
    for (Picture *picture : pictures) {
        together.push_back(picture);
        // The whole group is laid out anew for each picture, since a higher one changes the order
        // of the rest.
        if (Shelves(together, side).height <= side)
            continue;
        together.pop_back();
        finish();
        together = {picture};
    }
    finish();
}

// Coordinates outside the picture are clamped to its edge. For a width of 30 and a margin of 4, x
// runs from -4 to 35, and 30 to 35 repeat column 29. The page's own bounds cut off the rounding
// when a picture has the page to itself.
void Page::copy(const Picture &picture, int left, int top, int around) {
    for (int y = -around; y < rounded(picture.height()) + around && top + y < _height; ++y) {
        const std::uint8_t *const row = picture.row(std::clamp(y, 0, picture.height() - 1));
        for (int x = -around; x < rounded(picture.width()) + around && left + x < _width; ++x)
            std::copy_n(row + std::clamp(x, 0, picture.width() - 1) * 4, 4,
                        &_pixels[(std::size_t(top + y) * std::size_t(_width) + std::size_t(left + x)) * 4]);
    }
}

void Page::write(const std::filesystem::path &folder) const {
    constexpr int effort = 6;
    // The bound covers the worst case, so the compressed bytes fit; the next line shrinks the
    // buffer to what was used.
    std::vector<char> packed(ZSTD_compressBound(_pixels.size()));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), _pixels.data(), _pixels.size(), effort));
    std::ofstream file(folder / _name, std::ios::binary);
    file.write(packed.data(), std::streamsize(packed.size()));
    // Flushing here brings out a failed write while it can still be reported.
    if (!file.flush())
        throw std::runtime_error("can't write " + (folder / _name).string());
}

} // namespace atlas
