#include "tools/atlas/Page.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>
#include <zstd.h>

namespace atlas {

namespace {
constexpr int side = 2048;
constexpr int margin = 4; // also what places are rounded to, so that smaller versions of the page stay sharp

int rounded(int length) {
    return (length + margin - 1) / margin * margin;
}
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

// Shelves: the highest pictures first, side by side until a row is full.
void Page::fill(const std::string &room, std::vector<Picture *> pictures, std::vector<Page> &pages) {
    std::stable_sort(pictures.begin(), pictures.end(),
                     [](const Picture *a, const Picture *b) { return a->height() > b->height(); });
    struct Place {
        Picture *picture;
        int x, y;
    };
    std::vector<Place> places;
    int x = 0, y = 0, shelf = 0, number = 0;
    const auto finish = [&] {
        Page page(room + '.' + std::to_string(++number) + ".page", side, y + shelf);
        for (const Place &place : places) {
            place.picture->setPlace(pages.size(), place.x, place.y);
            page.copy(*place.picture, place.x, place.y, margin);
        }
        pages.push_back(std::move(page));
        places.clear();
        x = y = shelf = 0;
    };
    for (Picture *picture : pictures) {
        const int width = rounded(picture->width()) + 2 * margin, height = rounded(picture->height()) + 2 * margin;
        if (x + width > side) {
            x = 0;
            y += shelf;
            shelf = 0;
        }
        if (y + height > side)
            finish();
        places.push_back({picture, x + margin, y + margin});
        x += width;
        shelf = std::max(shelf, height);
    }
    finish();
}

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
    std::vector<char> packed(ZSTD_compressBound(_pixels.size()));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), _pixels.data(), _pixels.size(), effort));
    std::ofstream file(folder / _name, std::ios::binary);
    file.write(packed.data(), std::streamsize(packed.size()));
    if (!file.flush())
        throw std::runtime_error("can't write " + (folder / _name).string());
}

} // namespace atlas
