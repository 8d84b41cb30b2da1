/*
 * Turns a source, a PNG or an SVG, into premultiplied RGBA pixels and the numbers that go into the
 * index. A PNG is read as it is and perhaps halved. An SVG first gives its attributes, is drawn
 * into a PNG by rsvg-convert if that is missing or older, and is then read by the same code.
 * setPlace has to come between load and description, which writes the page and the place along
 * with the sizes.
 */
#include "tools/atlas/Picture.h"

#include <SDL_image.h>
#include <algorithm>
#include <cmath>
#include <memory>
#include <pugixml.hpp>
#include <span>
#include <spawn.h>
#include <sstream>
#include <stdexcept>
#include <sys/wait.h>

namespace fs = std::filesystem;

namespace atlas {

// Says false when the text holds another number of numbers.
static bool readNumbers(const char *text, std::span<float> numbers) {
    // What follows the last number may be white space but nothing else, so "12" is good for one
    // number, while "12px" and "12 7" are not.
    std::istringstream stream(text);
    for (float &number : numbers)
        if (!(stream >> number))
            return false;
    return (stream >> std::ws).eof();
}

// The path is made from the member _name, since the parameter has been moved from by then. That
// works because the header declares _name before _drawing.
Picture::Picture(fs::path file, std::string name, const fs::path &drawn)
    : _file(std::move(file)), _name(std::move(name)), _drawing(drawn / (_name + ".png")) {}

void Picture::load() {
    if (_file.extension() == ".png") {
        readPixels(_file);
        if (_isHalved)
            halve();
        // Taken after halving, so a PNG of 200 pixels that keeps half its size has a natural width
        // of 100.
        _naturalWidth = float(_width);
        _naturalHeight = float(_height);
        return;
    }
    // This comes first because it sets _changed, which the next test compares with the age of the
    // drawing.
    readAttributes();
    if (!fs::exists(_drawing) || fs::last_write_time(_drawing) < _changed)
        draw();
    readPixels(_drawing);
}

void Picture::readAttributes() {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_file(_file.c_str());
    if (!result)
        throw std::runtime_error(result.description());
    const pugi::xml_node root = document.child("svg");
    // An attribute that is absent and not needed leaves the default of the header. One that is
    // there but malformed throws, as does a needed one that is absent, because its value is then
    // empty text.
    const auto read = [&](const char *name, std::span<float> numbers, bool needed) {
        const pugi::xml_attribute attribute = root.attribute(name);
        if ((attribute || needed) && !readNumbers(attribute.value(), numbers))
            throw std::runtime_error(std::string("the root element needs ") + std::to_string(numbers.size()) +
                                     " numbers as " + name);
    };
    read("width", {&_naturalWidth, 1}, true);
    read("height", {&_naturalHeight, 1}, true);
    read("data-scale", {&_scale, 1}, false);
    read("data-border", _border, false);
    read("data-pivot", _pivot, false);
    _changed = fs::last_write_time(_file);
    // The newest of the source and the files it uses counts. For "ranch.svg#oak" that is ranch.svg
    // beside the source; a reference within the same file, such as "#oak", isn't matched.
    for (const pugi::xpath_node &use : document.select_nodes("//use[contains(@href, '.svg#')]")) {
        const std::string used = use.node().attribute("href").value();
        _changed = std::max(_changed, fs::last_write_time(_file.parent_path() / used.substr(0, used.find('#'))));
    }
}

void Picture::draw() const {
    fs::create_directories(_drawing.parent_path());
    // A natural width of 50 at a scale of 1.5 is drawn 75 pixels wide. The two strings have to
    // outlive the call below, which gets pointers into them.
    const std::string width = std::to_string(std::lround(_naturalWidth * _scale));
    const std::string height = std::to_string(std::lround(_naturalHeight * _scale));
    const char *const arguments[] = {"rsvg-convert", "--width",        width.c_str(), "--height", height.c_str(),
                                     "--output",     _drawing.c_str(), _file.c_str(), nullptr};
    pid_t process = 0;
    int status = 0;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char *const *>(arguments), environ) != 0)
        throw std::runtime_error("rsvg-convert can't be started");
    // A failed run may leave a part of a file, which would be younger than the source and pass for
    // a finished drawing the next time. So it is removed before the error is thrown.
    if (waitpid(process, &status, 0) != process || status != 0) {
        fs::remove(_drawing);
        throw std::runtime_error("rsvg-convert can't draw it");
    }
}

void Picture::readPixels(const fs::path &file) {
    const auto free = [](SDL_Surface *surface) { SDL_FreeSurface(surface); };
    using Surface = std::unique_ptr<SDL_Surface, decltype(free)>;
    const Surface read(IMG_Load(file.c_str()), free);
    // RGBA32 means the bytes in the order red, green, blue, alpha on every machine, which the loop
    // below relies on. When loading fails, both pointers are null and SDL's message is thrown.
    const Surface surface(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr, free);
    if (!surface)
        throw std::runtime_error(SDL_GetError());
    _width = surface->w;
    _height = surface->h;
    _pixels.resize(std::size_t(_width) * std::size_t(_height) * 4);
    std::uint8_t *to = _pixels.data();
    for (int y = 0; y < _height; ++y) {
        // A row of the surface may be longer than its pixels, so each starts at a multiple of the
        // pitch, while _pixels has no gaps.
        const auto *from = static_cast<const std::uint8_t *>(surface->pixels) + std::ptrdiff_t(y) * surface->pitch;
        for (int x = 0; x < _width; ++x, from += 4, to += 4) {
            for (int channel = 0; channel < 3; ++channel)
                to[channel] = std::uint8_t((from[channel] * from[3] + 127) / 255);
            to[3] = from[3];
        }
    }
}

// Each pixel becomes the mean of a block of two by two, rounded down. As the colours are
// premultiplied, transparent pixels don't tint the edges. An odd last column or row is left out: 5
// by 3 becomes 2 by 1.
void Picture::halve() {
    std::vector<std::uint8_t> halved;
    for (int y = 0; y + 1 < _height; y += 2)
        for (int x = 0; x + 1 < _width; x += 2)
            for (int at = 4 * x; at < 4 * x + 4; ++at)
                halved.push_back(std::uint8_t((row(y)[at] + row(y)[at + 4] + row(y + 1)[at] + row(y + 1)[at + 4]) / 4));
    // The size may change only now, since row() finds its pixels by the old width.
    _width /= 2;
    _height /= 2;
    _pixels = std::move(halved);
}

void Picture::setPlace(std::size_t page, int x, int y) {
    _page = page;
    _x = x;
    _y = y;
}

// A plain picture of 64 by 32 at 10, 20 on page 3 gives "3  10 20 64 32  64 32  0 0 0 0  0.5 0.5".
// The size in pixels comes before the natural one, and they differ when an SVG has a scale.
std::string Picture::description() const {
    std::ostringstream text;
    text << _page << "  " << _x << ' ' << _y << ' ' << _width << ' ' << _height << "  " << _naturalWidth << ' '
         << _naturalHeight << "  " << _border[0] << ' ' << _border[1] << ' ' << _border[2] << ' ' << _border[3] << "  "
         << _pivot[0] << ' ' << _pivot[1];
    return text.str();
}

} // namespace atlas
