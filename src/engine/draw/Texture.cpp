/*
 * Decodes pictures, keeps their pixels and brings them to the graphics card when they are first
 * drawn. A texture either holds its pixels in memory, where they can be written to, or has a
 * function that reads them again on demand. Asking for its name creates the card's copy if there
 * is none and sends the area that has changed. At the end of a drawing, textures of the second
 * sort may be dropped from the card, the longest unused first, and return through the same path.
 * In memory colours are plain; on the card they are multiplied by alpha.
 */
#include "engine/draw/Texture.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Window.h"
#include "engine/draw/PictureEffort.h"
#include "engine/draw/PictureHeader.h"
#include "engine/draw/Resize.h"
#include "engine/object/Register.h"

#include <GLES3/gl3.h>
#include <SDL_image.h>
#include <algorithm>
#include <array>
#include <functional>
#include <zlib.h>

namespace engine {

REGISTER(Texture, Object) {}

namespace {

constexpr int longestSide = 4096; // of what a graphics card takes
constexpr int longestPhoto = 65535;

// Room for the lobby and the screens that lie before it, so that going back and forth between them unpacks nothing.
constexpr std::size_t mostPageBytes = 128 << 20;

// The pictures on the card that can be read again.
struct Pages {
    std::vector<Ref<Texture>> onCard;
    std::uint64_t drawing = 1; // counts how often the screen was drawn
};
Static<Pages> pages;

struct FreeSurface {
    void operator()(SDL_Surface *surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// Adding 127 rounds to the nearest: 200 at alpha 128 becomes 25727 / 255, which is 100.
void multiplyByAlpha(Pixels &pixels) {
    for (std::size_t i = 0; i + 3 < pixels.bytes.size(); i += 4) {
        std::uint8_t *const pixel = &pixels.bytes[i];
        for (int channel = 0; channel < 3; ++channel)
            pixel[channel] = std::uint8_t((pixel[channel] * pixel[3] + 127) / 255);
    }
}

// The way back is not exact, since small alphas leave few steps of colour: 100 at alpha 128 comes
// out as 199, not 200. Fully transparent pixels are skipped, as there is nothing to divide by.
void divideByAlpha(Pixels &pixels) {
    for (std::size_t i = 0; i + 3 < pixels.bytes.size(); i += 4) {
        std::uint8_t *const pixel = &pixels.bytes[i];
        for (int channel = 0; channel < 3 && pixel[3] > 0; ++channel)
            pixel[channel] = std::uint8_t(std::min(255, (pixel[channel] * 255 + pixel[3] / 2) / pixel[3]));
    }
}

// Each new pixel is the average of four.
Pixels halved(const Pixels &pixels) {
    // Expects four channels. An odd last row or column is left out: 5 pixels become 2.
    Pixels half{pixels.width / 2, pixels.height / 2, 4, {}};
    half.bytes.resize(std::size_t(half.width) * std::size_t(half.height) * 4);
    std::uint8_t *to = half.bytes.data();
    const std::size_t row = std::size_t(pixels.width) * 4;
    for (int y = 0; y < half.height; ++y) {
        const std::uint8_t *upper = &pixels.bytes[std::size_t(y) * 2 * row], *lower = upper + row;
        for (int x = 0; x < half.width; ++x, upper += 8, lower += 8, to += 4)
            for (int channel = 0; channel < 4; ++channel)
                to[channel] =
                    std::uint8_t((upper[channel] + upper[channel + 4] + lower[channel] + lower[channel + 4] + 2) / 4);
    }
    return half;
}

// The rows as a PNG file holds them: each as its difference from the one above, all packed.
std::vector<std::uint8_t> packRows(const Pixels &pixels) {
    constexpr std::uint8_t differenceFromAbove = 2;
    const std::size_t length = std::size_t(pixels.width) * std::size_t(pixels.channels);
    // Each row is led by a byte that names its filter, hence the one extra; it is set once and
    // stays as the row is reused.
    std::vector<std::uint8_t> row(length + 1, differenceFromAbove), packed, some(1 << 16);
    // The first row has none above it, so its differences are taken from zeros.
    const std::vector<std::uint8_t> nothing(length);
    z_stream stream{};
    if (deflateInit(&stream, Z_BEST_SPEED) != Z_OK)
        throw std::bad_alloc();
    const std::uint8_t *above = nothing.data();
    for (int y = 0; y < pixels.height; ++y) {
        const std::uint8_t *const here = &pixels.bytes[std::size_t(y) * length];
        // Bytes wrap around: 10 below 250 is stored as 16, and a reader gets 250 + 16 = 266, which
        // is 10 again.
        std::transform(here, here + length, above, row.begin() + 1, std::minus<std::uint8_t>());
        above = here;
        stream.next_in = row.data();
        stream.avail_in = uInt(row.size());
        // A full output block may mean that more is waiting, so this goes on until one is left
        // partly empty. The last row also flushes and ends the stream.
        do {
            stream.next_out = some.data();
            stream.avail_out = uInt(some.size());
            deflate(&stream, y + 1 < pixels.height ? Z_NO_FLUSH : Z_FINISH);
            packed.insert(packed.end(), some.data(), stream.next_out);
        } while (stream.avail_out == 0);
    }
    deflateEnd(&stream);
    return packed;
}

// Right and bottom are exclusive.
Pixels cut(const Pixels &pixels, int left, int top, int right, int bottom) {
    Pixels part{right - left, bottom - top, pixels.channels, {}};
    const std::size_t channels = std::size_t(pixels.channels);
    part.bytes.reserve(std::size_t(part.width) * std::size_t(part.height) * channels);
    for (int y = top; y < bottom; ++y) {
        const auto row = pixels.bytes.begin() + std::ptrdiff_t(std::size_t(y) * std::size_t(pixels.width) * channels);
        part.bytes.insert(part.bytes.end(), row + std::ptrdiff_t(std::size_t(left) * channels),
                          row + std::ptrdiff_t(std::size_t(right) * channels));
    }
    return part;
}

} // namespace

// Throws std::runtime_error for what it can't accept. The size is checked from the header and the
// data for excess before the picture library sees the file, because unpacking is the costly part.
Pixels Pixels::decode(std::string_view file, int mostPixels) {
    const auto header = PictureHeader::read(file);
    if (!header)
        throw std::runtime_error("it is neither PNG nor JPEG");
    // Nothing larger than a card takes is meant for one: it will be made smaller first.
    const int longest = mostPixels > longestSide * longestSide ? longestPhoto : longestSide;
    if (std::max(header->width, header->height) > longest || header->width * header->height > mostPixels)
        throw std::runtime_error(std::to_string(header->width) + " x " + std::to_string(header->height) +
                                 " pixels are too many");
    // Declared out here because the view in file points into it until the picture is loaded.
    std::string png;
    if (header->isPng)
        file = png = barePng(file, *header);
    else
        requireFewPasses(file);
    [[maybe_unused]] static const int ready = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); // by one thread alone
    SDL_RWops *const source = SDL_RWFromConstMem(file.data(), int(file.size()));
    Surface surface(header->isPng ? IMG_LoadPNG_RW(source) : IMG_LoadJPG_RW(source));
    SDL_RWclose(source);
    // The conversion below is told just the pixel format, so a palette or a transparent key colour
    // would be lost. Such surfaces are converted as a whole first, while both are still attached.
    if (surface && (SDL_ISPIXELFORMAT_INDEXED(surface->format->format) || SDL_HasColorKey(surface.get())))
        surface.reset(SDL_ConvertSurfaceFormat(surface.get(), SDL_PIXELFORMAT_RGBA32, 0));
    if (!surface)
        throw std::runtime_error(IMG_GetError());
    Pixels pixels{surface->w, surface->h, 4, {}};
    pixels.bytes.resize(std::size_t(surface->w) * std::size_t(surface->h) * 4);
    // Into place at once: fresh memory for another copy would take as long as the unpacking.
    if (SDL_ConvertPixels(surface->w, surface->h, surface->format->format, surface->pixels, surface->pitch,
                          SDL_PIXELFORMAT_RGBA32, pixels.bytes.data(), surface->w * 4) != 0)
        throw std::runtime_error(SDL_GetError());
    return pixels;
}

// Turns the exceptions of decoding into a log entry and a null result, so callers have to check
// for null.
Ref<Texture> Texture::decode(std::string_view file) {
    try {
        return make(Pixels::decode(file));
    } catch (const std::runtime_error &error) {
        log::error("a picture of " + std::to_string(file.size()) + " bytes can't be read: " + error.what());
        return nullptr;
    }
}

Ref<Texture> Texture::make(Pixels pixels) {
    auto *texture = new Texture;
    texture->_width = pixels.width;
    texture->_height = pixels.height;
    texture->_channels = pixels.channels;
    // Missing bytes are filled with zeros, so pixels that have just a size make a blank texture.
    pixels.bytes.resize(std::size_t(pixels.width) * std::size_t(pixels.height) * std::size_t(pixels.channels));
    texture->_pixels = std::move(pixels);
    return texture;
}

// Reads nothing yet. The function must deliver the rows from the top down, with colours already
// multiplied by alpha: send() passes them on as they are and read() divides them again.
Ref<Texture> Texture::makeLater(int width, int height, Read read) {
    auto *texture = new Texture;
    texture->_width = width;
    texture->_height = height;
    texture->_read = std::move(read);
    return texture;
}

Texture::~Texture() {
    leaveCard();
}

void Texture::destroy() {
    retire();
    delete this;
}

void Texture::setRepeats(bool repeats) {
    if (_repeats == repeats)
        return;
    _repeats = repeats;
    // Off the card it is enough to remember the setting, since makeName() applies it.
    if (isOnCard())
        applyRepeats();
}

bool Texture::isOnCard() const {
    // A name from an earlier context is worthless even though it isn't zero, so the context's life
    // is compared too.
    return _name && _context == Window::contextLife();
}

void Texture::applyRepeats() const {
    glBindTexture(GL_TEXTURE_2D, _name);
    const GLint beyond = _repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, beyond);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, beyond);
}

void Texture::write(int x, int y, const Pixels &pixels) {
    // Textures made by makeLater() hold no pixels and are refused here as well.
    if (x < 0 || y < 0 || x + pixels.width > _width || y + pixels.height > _height || pixels.channels != _channels ||
        _pixels.bytes.empty())
        throw std::invalid_argument("the pixels don't fit into the texture");
    const std::size_t row = std::size_t(pixels.width) * std::size_t(_channels);
    for (int line = 0; line < pixels.height; ++line)
        std::copy_n(
            &pixels.bytes[std::size_t(line) * row], row,
            &_pixels.bytes[(std::size_t(y + line) * std::size_t(_width) + std::size_t(x)) * std::size_t(_channels)]);
    const Area area{x, y, x + pixels.width, y + pixels.height};
    // One rectangle around all changes since the last sending: writing to 0..10 and then to 50..60
    // on both axes sends 0..60, with the untouched pixels between.
    _changed = _changed.empty() ? area
                                : Area{std::min(_changed.left, area.left), std::min(_changed.top, area.top),
                                       std::max(_changed.right, area.right), std::max(_changed.bottom, area.bottom)};
}

Pixels Texture::read() const {
    if (!_read)
        return _pixels;
    Pixels pixels{_width, _height, _channels, {}};
    // Strips of rows are simply joined, which works because they come in order and at full width.
    _read([&](const Pixels &rows) { pixels.bytes.insert(pixels.bytes.end(), rows.bytes.begin(), rows.bytes.end()); });
    divideByAlpha(pixels);
    return pixels;
}

Ref<Texture> Texture::resized(int width, int height) const {
    return make(resize(read(), width, height));
}

std::vector<std::uint8_t> Texture::encodePng() const {
    return read().encodePng();
}

// Written here, since the library for pictures takes several times as long to make a file hardly smaller.
std::vector<std::uint8_t> Pixels::encodePng() const {
    // PNG stores its numbers with the highest byte first.
    const auto number = [](std::size_t value) {
        return std::array{std::uint8_t(value >> 24), std::uint8_t(value >> 16), std::uint8_t(value >> 8),
                          std::uint8_t(value)};
    };
    std::vector<std::uint8_t> file{0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    const auto append = [&](const auto &bytes) { file.insert(file.end(), bytes.begin(), bytes.end()); };
    const auto addPart = [&](std::string_view name, const std::vector<std::uint8_t> &content) {
        append(number(content.size()));
        // The checksum covers the name and the content but not the length before them.
        const std::size_t begin = file.size();
        append(name);
        append(content);
        append(number(crc32(0, &file[begin], uInt(file.size() - begin))));
    };
    std::vector<std::uint8_t> header;
    for (const int length : {width, height})
        for (const std::uint8_t byte : number(std::size_t(length)))
            header.push_back(byte);
    constexpr std::uint8_t grey = 0, colourWithAlpha = 6;
    // Eight bits a channel, the kind of colour, then the standard packing and filtering, and no
    // interlacing.
    header.insert(header.end(), {8, channels == 1 ? grey : colourWithAlpha, 0, 0, 0});
    addPart("IHDR", header);
    addPart("IDAT", packRows(*this));
    addPart("IEND", {});
    return file;
}

// --- The card's copy ---

unsigned Texture::name() {
    // This has to come first: a new name marks the whole area as changed, which the next step then
    // sends.
    if (!isOnCard())
        makeName();
    if (!_changed.empty()) {
        glBindTexture(GL_TEXTURE_2D, _name);
        guarded([&] { send(); });
        _changed = {};
    }
    // Marks the texture as used in the current drawing, which keeps finishDrawing() from dropping
    // it.
    _lastDrawing = pages->drawing;
    return _name;
}

void Texture::leaveCard() {
    // Names of a lost context went with it; deleting one now could hit a texture of the new
    // context that got the same number.
    if (isOnCard())
        glDeleteTextures(1, &_name);
    _name = 0;
}

void Texture::finishDrawing() {
    auto &onCard = pages->onCard;
    // Whatever left the card is taken off the list here; makeName() enters it again when it
    // returns.
    std::erase_if(onCard, [](const Ref<Texture> &page) { return !page || !page->isOnCard(); });
    // The most recently used come first, so the limit is reached among those unused the longest.
    std::ranges::sort(onCard, std::greater(), [](const Ref<Texture> &page) { return page->_lastDrawing; });
    std::size_t bytes = 0;
    for (const Ref<Texture> &page : onCard) {
        // Four bytes a pixel times 1 + 1/4 + 1/16 for the three versions make 21/4. A page of 2048
        // x 2048 takes 21 MiB, so six fit into the limit.
        bytes += std::size_t(page->_width) * std::size_t(page->_height) * 21 / 4; // with the smaller versions
        // Pages of the current drawing stay even beyond the limit, or they would be read and sent
        // again with every drawing.
        if (bytes > mostPageBytes && page->_lastDrawing != pages->drawing)
            page->leaveCard();
    }
    ++pages->drawing;
}

// Smaller versions for pictures that are drawn smaller: down to a quarter, since the pictures of an atlas are far
// enough apart for that.
int Texture::levels() const {
    // Two halvings need a shorter side of at least 4, so that the smallest version still has a
    // pixel.
    return _channels == 4 && std::min(_width, _height) >= 4 ? 3 : 1;
}

void Texture::makeName() {
    _context = Window::contextLife();
    glGenTextures(1, &_name);
    // Also binds the new texture, which the calls below rely on.
    applyRepeats();
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels() > 1 ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    // A single channel is read as all four, so its value serves as colour and alpha alike.
    if (_channels == 1)
        for (const GLenum channel :
             {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B, GL_TEXTURE_SWIZZLE_A})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_RED);
    // All versions at once: a driver that hears of them one by one guesses, and moves the picture about.
    glTexStorage2D(GL_TEXTURE_2D, levels(), _channels == 4 ? GL_RGBA8 : GL_R8, _width, _height);
    // The storage begins without content, so everything has to be sent.
    _changed = {0, 0, _width, _height};
    // The texture may still be listed if it left the card since the list was last tidied; a second
    // entry would count its bytes twice.
    if (_read && std::ranges::count(pages->onCard, Ref<Texture>(this)) == 0)
        pages->onCard.push_back(this);
}

void Texture::send() {
    if (_read) {
        // With smaller versions, the strips before the last need heights divisible by four, since
        // each goes to its top halved twice.
        int top = 0;
        _read([&](const Pixels &rows) {
            send(0, top, rows);
            top += rows.height;
        });
        return;
    }
    // Whole pixels of the smallest version.
    const int step = 1 << (levels() - 1);
    // Widens the area to multiples of the step but not past the texture: with step 4, columns 5 to
    // 10 become 4 to 12, or 4 to 11 in a texture 11 wide.
    const int left = _changed.left / step * step, top = _changed.top / step * step;
    Pixels part = cut(_pixels, left, top, std::min(_width, (_changed.right + step - 1) / step * step),
                      std::min(_height, (_changed.bottom + step - 1) / step * step));
    // Works on the cut copy, so the pixels in memory keep their plain colours for read() and later
    // writes.
    if (_channels == 4)
        multiplyByAlpha(part);
    send(left, top, part);
}

void Texture::send(int left, int top, const Pixels &part, int level) {
    // Rows lie close together; by default OpenGL expects each to begin at a multiple of four
    // bytes, which single-channel rows often don't.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(GL_TEXTURE_2D, level, left >> level, top >> level, part.width, part.height,
                    _channels == 4 ? GL_RGBA : GL_RED, GL_UNSIGNED_BYTE, part.bytes.data());
    // Each smaller version is made from the one just sent, at the same corner in full-size pixels,
    // until levels() is reached.
    if (level + 1 < levels())
        send(left, top, halved(part), level + 1);
}

} // namespace engine
