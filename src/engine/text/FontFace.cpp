#include "engine/text/FontFace.h"

#include "engine/object/Resources.h"
#include "engine/value/Unicode.h"

#include <cstdlib>
#include <filesystem>
#include <hb-ot.h>

namespace engine {

namespace {

using Files = std::unordered_map<std::string, std::string>;

void collect(Files &files, const std::filesystem::path &folder) {
    std::error_code error;
    const auto options = std::filesystem::directory_options::follow_directory_symlink |
                         std::filesystem::directory_options::skip_permission_denied;
    for (std::filesystem::recursive_directory_iterator entry(folder, options, error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string ending = entry->path().extension();
        if (ending == ".ttf" || ending == ".otf" || ending == ".ttc")
            files.emplace(unicode::lowerAscii(entry->path().stem().string()), entry->path());
    }
}

// The system's font files by name without ending, in lower case. The player's own come first.
const Files &systemFonts() {
    static const Files files = [] {
        Files found;
        if (const char *home = std::getenv("HOME"); home && *home) {
            collect(found, std::filesystem::path(home) / ".local/share/fonts");
            collect(found, std::filesystem::path(home) / ".fonts");
        }
        for (const char *folder : {"/usr/local/share/fonts", "/usr/share/fonts", "/system/fonts"})
            collect(found, folder);
        return found;
    }();
    return files;
}

std::string fileOf(const std::string &name) {
    for (const char *ending : {".ttf", ".otf", ".ttc"})
        if (std::string file = Resources::file("fonts/" + name + ending); !file.empty())
            return file;
    const auto found = systemFonts().find(unicode::lowerAscii(name));
    return found == systemFonts().end() ? std::string() : found->second;
}

} // namespace

const FontFace *FontFace::find(std::string_view file, unsigned index) {
    // Font files don't change while the game runs, and opening one takes longer than a frame may.
    static std::map<std::pair<std::string, unsigned>, std::unique_ptr<FontFace>> faces;
    const auto [entry, isNew] = faces.try_emplace({std::string(file), index});
    if (isNew)
        if (const std::string path = fileOf(entry->first.first); !path.empty())
            entry->second = std::make_unique<FontFace>(path, index);
    return entry->second.get();
}

FontFace::FontFace(const std::string &path, unsigned index) {
    hb_blob_t *const blob = hb_blob_create_from_file(path.c_str());
    _face = hb_face_create(blob, index);
    hb_blob_destroy(blob);
    _shaper = hb_font_create(_face);
    _unit = 1.0f / float(hb_face_get_upem(_face));
    _hasColour = hb_ot_color_has_png(_face);
    _isScript = unicode::lowerAscii(std::filesystem::path(path).stem().string()) == "leckerlione-regular";

    hb_font_extents_t extents{};
    hb_font_get_h_extents(_shaper, &extents);
    _ascent = float(extents.ascender) * _unit;
    _descent = float(-extents.descender) * _unit;

    const auto metric = [this](hb_ot_metrics_tag_t tag, float otherwise) {
        hb_position_t position = 0;
        return hb_ot_metrics_get_position(_shaper, tag, &position) && position != 0 ? float(position) * _unit
                                                                                    : otherwise;
    };
    _capHeight = metric(HB_OT_METRICS_TAG_CAP_HEIGHT, 0.7f);
    _underline = -metric(HB_OT_METRICS_TAG_UNDERLINE_OFFSET, -0.1f);
    _underlineThickness = metric(HB_OT_METRICS_TAG_UNDERLINE_SIZE, 0.06f);
}

FontFace::~FontFace() {
    hb_font_destroy(_shaper);
    hb_face_destroy(_face);
}

std::uint32_t FontFace::glyph(char32_t character) const {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(_shaper, character, &glyph) ? glyph : 0;
}

} // namespace engine
