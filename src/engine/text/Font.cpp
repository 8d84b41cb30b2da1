#include "engine/text/Font.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/text/FontFace.h"

#include <unicode/uchar.h>
#include <unicode/uscript.h>

namespace engine {

REGISTER(Font, Object) {}

namespace {

struct Known {
    std::string_view name;
    std::string_view regular;
    std::string_view bold;
    std::u32string_view thinSigns = {}; // which the typeface draws with hairlines
};
constexpr Known known[] = {
    {"display", "LeckerliOne-Regular", "LeckerliOne-Regular", U"+"},
    {"body", "Quicksand-Bold", "Quicksand-Bold"},
    {"light", "Quicksand-Medium", "Quicksand-Bold"},
};

constexpr const char *emojiFile = "NotoColorEmoji";

// All fonts in use. The resources may hold, and end, the same ones.
struct Fonts {
    Fonts() = default;
    Fonts(const Fonts &) = delete;
    ~Fonts() {
        for (const auto &[name, font] : byName)
            delete font.get();
    }
    std::map<std::string, Ref<Font>, std::less<>> byName;
};
Static<Fonts> fonts;

const Resources::Registration
    fontFiles(ClassInfo::of<Font>(),
              {.folder = "fonts",
               .endings = {".ttf", ".otf", ".ttc"},
               .read = [](const std::string &, const std::string &path) -> Ref<Object> { return Font::named(path); },
               .list =
                   [] {
                       std::vector<std::string> names;
                       for (const Known &font : known)
                           names.emplace_back(font.name);
                       return names;
                   }});

// On a device without any of our fonts, texts stay empty rather than fail.
const FontFace &emptyFace() {
    static const FontFace face("", 0);
    return face;
}

const FontFace &firstOf(std::initializer_list<std::string_view> files) {
    for (const std::string_view file : files)
        if (const FontFace *face = FontFace::find(file))
            return *face;
    return emptyFace();
}

// The collection holds a face each for Japanese, Korean and simplified Chinese, in this order.
const FontFace *eastAsian(UScriptCode script) {
    const unsigned index = script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA ? 0
                           : script == USCRIPT_HANGUL                               ? 1
                                                                                    : 2;
    return FontFace::find("NotoSansCJK-Bold", index);
}

// Noto names its files after the scripts.
const FontFace *faceOfScript(UScriptCode script) {
    switch (script) {
    case USCRIPT_HAN:
    case USCRIPT_HIRAGANA:
    case USCRIPT_KATAKANA:
    case USCRIPT_HANGUL:
    case USCRIPT_BOPOMOFO:
        return eastAsian(script);
    case USCRIPT_LATIN:
    case USCRIPT_GREEK:
    case USCRIPT_CYRILLIC:
    case USCRIPT_COMMON:
    case USCRIPT_INHERITED:
    case USCRIPT_UNKNOWN:
        return nullptr;
    default:
        const std::string name = std::string("NotoSans") + uscript_getName(script);
        const FontFace *const bold = FontFace::find(name + "-Bold");
        return bold ? bold : FontFace::find(name + "-Regular");
    }
}

const FontFace *standIn(char32_t character) {
    const auto has = [character](const FontFace *face) { return face && face->glyph(character); };
    if (u_hasBinaryProperty(UChar32(character), UCHAR_EMOJI_PRESENTATION))
        if (const FontFace *emoji = FontFace::find(emojiFile); has(emoji))
            return emoji;
    UErrorCode error = U_ZERO_ERROR;
    if (const FontFace *face = faceOfScript(uscript_getScript(UChar32(character), &error)); has(face))
        return face;
    for (const char *file : {"Quicksand-Bold", "NotoSans-Bold", "NotoSansSymbols-Bold", "NotoSansSymbols2-Regular",
                             "NotoSansMath-Regular", emojiFile, "DejaVuSans-Bold"})
        if (const FontFace *face = FontFace::find(file); has(face))
            return face;
    const FontFace *const asian = eastAsian(USCRIPT_HAN); // full-width punctuation
    return has(asian) ? asian : nullptr;
}

} // namespace

Ref<Font> Font::named(std::string_view name) {
    if (const auto found = fonts->byName.find(name); found != fonts->byName.end())
        return found->second;
    const auto entry =
        std::find_if(std::begin(known), std::end(known), [&](const Known &each) { return each.name == name; });
    auto font = std::make_unique<Font>();
    if (entry != std::end(known)) {
        font->_regular =
            &firstOf({entry->regular, "Quicksand-Bold", "NotoSans-Bold", "DejaVuSans-Bold", "Roboto-Bold"});
        font->_bold =
            entry->bold == entry->regular ? font->_regular : &firstOf({entry->bold, entry->regular, "NotoSans-Bold"});
        font->_thinSigns = entry->thinSigns;
    } else {
        font->_regular = font->_bold = FontFace::find(name);
        if (!font->_regular)
            return nullptr;
    }
    return fonts->byName.emplace(name, font.release()).first->second;
}

Ref<Font> Font::standard() {
    return named("body");
}

const FontFace &Font::faceFor(char32_t character, bool bold, bool asPicture) const {
    if (asPicture)
        if (const FontFace *emoji = FontFace::find(emojiFile); emoji && emoji->glyph(character))
            return *emoji;
    const FontFace &own = face(bold);
    if (own.glyph(character) && _thinSigns.find(character) == _thinSigns.npos)
        return own;
    const auto [entry, isNew] = _standIns.try_emplace(character);
    if (isNew)
        entry->second = standIn(character);
    return entry->second ? *entry->second : own;
}

} // namespace engine
