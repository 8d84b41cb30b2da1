/*
 * Turns a list of code points into pictures, taking each from a colour font through HarfBuzz. A
 * picture is written to a PNG file in the folder of drawn ones first and then loaded from there.
 * Later runs reuse that file unless the font is newer.
 */
#include "tools/atlas/EmojiSheet.h"

#include <fstream>
#include <hb-ot.h>
#include <memory>
#include <sstream>

namespace fs = std::filesystem;

namespace atlas {

namespace {

// Ties a HarfBuzz object to its own destroy function, so it is released on every way out, the
// exception included.
template <class T> std::unique_ptr<T, void (*)(T *)> owned(T *object, void (*destroy)(T *)) {
    return {object, destroy};
}

// The font holds a whole PNG file for each.
void extract(const fs::path &fontFile, const std::string &codePoint, const fs::path &picture) {
    const auto file = owned(hb_blob_create_from_file(fontFile.c_str()), hb_blob_destroy);
    const auto face = owned(hb_face_create(file.get(), 0), hb_face_destroy);
    const auto font = owned(hb_font_create(face.get()), hb_font_destroy);
    hb_codepoint_t glyph = 0;
    // Reads "1f600" as a hexadecimal number. The glyph stays 0 if the font has none for it.
    hb_font_get_nominal_glyph(font.get(), hb_codepoint_t(std::stoul(codePoint, nullptr, 16)), &glyph);
    const auto png = owned(hb_ot_color_glyph_reference_png(font.get(), glyph), hb_blob_destroy);
    unsigned size = 0;
    const char *bytes = hb_blob_get_data(png.get(), &size);
    // Comes before the file is made, so a failure leaves no empty picture that the next run would
    // take as up to date.
    if (glyph == 0 || size == 0)
        throw std::runtime_error(fontFile.string() + " has no picture for " + codePoint);
    fs::create_directories(picture.parent_path());
    std::ofstream(picture, std::ios::binary).write(bytes, size);
}

} // namespace

std::vector<Picture> emojiPictures(const fs::path &list, const std::string &folder, const fs::path &font,
                                   const fs::path &drawn) {
    std::vector<Picture> pictures;
    std::ifstream lines(list);
    for (std::string line; std::getline(lines, line);) {
        // Without a "#" find() gives npos, and substr() then keeps the whole line.
        std::istringstream words(line.substr(0, line.find('#')));
        for (std::string codePoint; words >> codePoint;) {
            const fs::path file = drawn / folder / (codePoint + ".png");
            if (!fs::exists(file) || fs::last_write_time(file) < fs::last_write_time(font))
                extract(font, codePoint, file);
            pictures.emplace_back(file, folder + "/" + codePoint, drawn).keepHalfSize();
        }
    }
    return pictures;
}

} // namespace atlas
