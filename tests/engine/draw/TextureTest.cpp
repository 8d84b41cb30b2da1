/*
 * Checks how pictures are read from files, written, resized and changed in part. Broken files must
 * be refused, and so must small ones that would unpack into far too much work. For this the tests
 * build their own files: PNG chunk by chunk from helpers, and JPEG by saving a small surface into
 * memory and then repeating parts of it.
 */
#include "engine/draw/Texture.h"
#include "engine/draw/PictureEffort.h"
#include "engine/draw/PictureHeader.h"
#include "tests/support/EngineTest.h"

#include <SDL_image.h>
#include <zlib.h>

using namespace engine;

namespace {

class TextureTest : public EngineTest {};

// A PNG chunk is the length of its content, its name, the content and a checksum. The length
// leaves the name out, but the checksum covers both.
std::string chunk(const std::string &name, const std::string &content) {
    const auto number = [](std::size_t value) {
        // Numbers in PNG begin with their highest byte: 13 becomes 0, 0, 0, 13.
        return std::string{char(value >> 24), char(value >> 16), char(value >> 8), char(value)};
    };
    const std::string body = name + content;
    return number(content.size()) + body +
           number(crc32(0, reinterpret_cast<const Bytef *>(body.data()), uInt(body.size())));
}

std::string packed(const std::string &bytes) {
    // Begins as the largest size the packed data can have; compress() then puts in the real one,
    // and the rest is cut off.
    uLongf size = compressBound(uLong(bytes.size()));
    std::string data(size, '\0');
    compress(reinterpret_cast<Bytef *>(data.data()), &size, reinterpret_cast<const Bytef *>(bytes.data()),
             uLong(bytes.size()));
    return data.substr(0, size);
}

// One red pixel.
std::string png(const std::string &remarks, std::size_t surplus) {
    using namespace std::string_literals;
    // The strings with zero bytes need the s behind them, as a plain literal would end at its
    // first zero. The surplus is packed behind the one row, which is a filter byte and four bytes
    // of colour.
    return "\x89PNG\r\n\x1a\n" + chunk("IHDR", "\0\0\0\1\0\0\0\1\x8\6\0\0\0"s) + remarks +
           chunk("IDAT", packed("\0\xFF\0\0\xFF"s + std::string(surplus, '\0'))) + chunk("IEND", "");
}

TEST_F(TextureTest, PngKeepsEveryPixel) {
    // Pixels with little alpha are among them, as these would lose their exact colours if they
    // were multiplied by it on the way.
    const Pixels pixels{2, 2, 4, {255, 0, 0, 255, 10, 20, 30, 128, 0, 255, 0, 0, 1, 2, 3, 4}};
    const Ref<Texture> texture = Texture::make(pixels);
    const std::vector<std::uint8_t> file = texture->encodePng();
    const Ref<Texture> again = Texture::decode({reinterpret_cast<const char *>(file.data()), file.size()});
    ASSERT_TRUE(again);
    EXPECT_EQ(again->read().bytes, pixels.bytes);
    texture->destroy();
    again->destroy();
}

TEST_F(TextureTest, BrokenFilesAreReported) {
    for (const std::string_view file : {"", "no picture", "\x89PNG\r\n\x1a\n", "\xff\xd8\xff"})
        EXPECT_FALSE(Texture::decode(file));
    EXPECT_EQ(complaints.size(), 4u);
}

TEST_F(TextureTest, AJpegIsMeasuredBeforeItIsUnpacked) {
    // Room for the saver to write into; the spaces that are left stay behind the picture.
    std::string file(10'000, ' ');
    SDL_Surface *const surface = SDL_CreateRGBSurfaceWithFormat(0, 30, 20, 24, SDL_PIXELFORMAT_RGB24);
    IMG_SaveJPG_RW(surface, SDL_RWFromMem(file.data(), int(file.size())), 1, 80);
    SDL_FreeSurface(surface);
    // 30 x 20 is 600 pixels, so a limit of 600 just lets it through and 599 doesn't.
    EXPECT_EQ(Pixels::decode(file, 600).width, 30);
    EXPECT_THROW(Pixels::decode(file, 599), std::runtime_error);
    EXPECT_THROW(Pixels::decode(file.substr(0, 100)), std::runtime_error);
}

TEST_F(TextureTest, ASmallFileTakesNoLongTime) {
    const std::string remark = chunk("zTXt", std::string("a\0\0", 3) + packed(std::string(10'000, ' ')));
    const std::string remarked = png(remark, 0);
    // The packed remark is left out altogether, so the file equals one that never had it.
    EXPECT_EQ(barePng(remarked, *PictureHeader::read(remarked)), png("", 0));
    EXPECT_EQ(Pixels::decode(remarked).bytes, (std::vector<std::uint8_t>{255, 0, 0, 255}));
    // The pixel needs five bytes, but a million more would come out of the packed data.
    EXPECT_THROW(Pixels::decode(png("", 1'000'000)), std::runtime_error);

    std::string jpeg(10'000, ' ');
    SDL_Surface *const surface = SDL_CreateRGBSurfaceWithFormat(0, 8, 8, 24, SDL_PIXELFORMAT_RGB24);
    IMG_SaveJPG_RW(surface, SDL_RWFromMem(jpeg.data(), int(jpeg.size())), 1, 80);
    SDL_FreeSurface(surface);
    // These two markers open a pass over the picture and end the file, so what lies between them
    // is one whole pass.
    const std::size_t begin = jpeg.find("\xFF\xDA"), end = jpeg.find("\xFF\xD9");
    const std::string pass = jpeg.substr(begin, end - begin);
    std::string film;
    for (int i = 0; i < 100; ++i)
        film += pass;
    EXPECT_EQ(Pixels::decode(jpeg.substr(0, end + 2) + film).width, 8) << "what phones put behind a photo";
    // The same hundred passes now lie before the end, where a decoder would have to work through
    // all of them.
    for (int i = 0; i < 100; ++i)
        jpeg.insert(begin, pass);
    EXPECT_THROW(Pixels::decode(jpeg), std::runtime_error);

    // Remarks of a camera, each of which promises 65535 more.
    const std::string promise("\xFF\xE1\0\x12"
                              "Exif\0\0MM\0*\0\0\0\x08\xFF\xFF",
                              20);
    // The first round puts in one remark behind the file's opening marker, and each later one
    // doubles them, which makes 8192 after 14 rounds. Following every promise would mean over 500
    // million entries.
    for (int i = 0; i < 14; ++i)
        jpeg.insert(2, i ? jpeg.substr(2, promise.size() << (i - 1)) : promise);
    EXPECT_EQ(PictureHeader::read(jpeg)->width, 8);
}

TEST_F(TextureTest, ClearPixelsDontColourTheirNeighbours) {
    const Ref<Texture> texture = Texture::make({2, 1, 4, {200, 100, 50, 255, 0, 255, 0, 0}});
    const Ref<Texture> small = texture->resized(1, 1);
    // Colours are weighed by their alpha, so the clear green adds nothing and only the alpha is
    // halved, from 255 to 128. A plain average would give a red of 100.
    EXPECT_EQ(small->read().bytes, (std::vector<std::uint8_t>{200, 100, 50, 128}));
    const Ref<Texture> large = texture->resized(4, 2);
    EXPECT_EQ(large->read().bytes[0], 200);
    EXPECT_EQ(large->read().bytes.size(), 32u);
    for (const Ref<Texture> &each : {texture, small, large})
        each->destroy();
}

TEST_F(TextureTest, PartsAreReplaced) {
    const Ref<Texture> texture = Texture::make({3, 2, 1, {}});
    texture->write(1, 1, {2, 1, 1, {7, 8}});
    // The part starts in column 1 of the lower row, which is byte 1 * 3 + 1 = 4.
    EXPECT_EQ(texture->read().bytes, (std::vector<std::uint8_t>{0, 0, 0, 0, 7, 8}));
    // Column 2 and a width of 2 reach to 4, beyond the three columns there are.
    EXPECT_THROW(texture->write(2, 0, {2, 1, 1, {7, 8}}), std::invalid_argument);
    texture->destroy();
}

} // namespace
