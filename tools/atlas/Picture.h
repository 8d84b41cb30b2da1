#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

namespace atlas {

// One picture of the game: where it is drawn, its pixels, and what its source says about it.
class Picture {
public:
    // Drawings are kept below a folder of their own.
    Picture(std::filesystem::path file, std::string name, const std::filesystem::path &drawn);

    const std::filesystem::path &file() const { return _file; }
    const std::string &name() const { return _name; } // such as "ui/panelWood"
    int width() const { return _width; }              // in pixels
    int height() const { return _height; }
    // With the colours premultiplied.
    const std::uint8_t *row(int y) const { return &_pixels[std::size_t(y) * std::size_t(_width) * 4]; }

    // For a PNG file that is finer than the game needs.
    void keepHalfSize() { _isHalved = true; }
    // Draws the source, unless that has been done since it changed, and reads the pixels. A source may use shapes of
    // others in its folder: <use href="ranch.svg#oak"/>.
    void load();

    void setPlace(std::size_t page, int x, int y);
    // Page, place on it, natural size, borders, pivot.
    std::string description() const;

private:
    void readAttributes();
    void draw() const;
    void readPixels(const std::filesystem::path &file);
    void halve();

    std::filesystem::path _file;
    std::string _name;
    std::filesystem::path _drawing;
    bool _isHalved = false;

    float _naturalWidth = 0;
    float _naturalHeight = 0;
    float _scale = 1; // pixels a unit
    float _border[4] = {};
    float _pivot[2] = {0.5f, 0.5f};

    std::filesystem::file_time_type _changed; // also by a change of what it uses
    int _width = 0;
    int _height = 0;
    std::vector<std::uint8_t> _pixels;

    std::size_t _page = 0;
    int _x = 0;
    int _y = 0;
};

} // namespace atlas
