/*
 * Turns values into what a text element shows. SetTextProperties decodes a text that looks like a
 * JSON object, picks the wording for the player's language with chooseText and lets applyStyle run
 * the style's entries through the settings table. A value that isn't a map in the end is shown as
 * a plain string, with mark-up left as the element has it.
 */
#include "ui/text/RichTextExtensions.h"

#include "core/creation/Creation.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/draw/Material.h"
#include "engine/object/FieldType.h"
#include "engine/text/Markup.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"

using namespace engine;

namespace {

// Only a cheap look at the first character that isn't blank. "{0} wins" passes too, so
// SetTextProperties still checks that decoding gave a map.
bool mayBeJsonObject(std::string_view text) {
    const std::size_t first = text.find_first_not_of(" \t\r\n");
    return first != text.npos && text[first] == '{';
}

std::string chooseText(const ValueMap &textObject) {
    const std::string code = LocalizationLoader::MyLanguageCode();
    // For the code "de" the order is "de", "m_de", "en". The first member present wins, even if
    // its text is empty.
    for (const std::string &member : {code, "m_" + code, std::string("en")})
        if (const Value *text = textObject.find(member))
            return convert::toText(*text);
    // The style may itself be a text and must not be shown as the wording.
    for (const auto &[member, text] : textObject)
        if (text.isText() && member != "style")
            return std::string(text.text());
    return {};
}

// One way to set a text element from the text of a style's entry, for each kind of entry.
using Setting = void (*)(Text &element, const std::string &value);

template <auto set> void flag(Text &element, const std::string &value) {
    (element.*set)(unicode::lowerAscii(value) == "true");
}

template <auto set> void number(Text &element, const std::string &value) {
    // What can't be read as a number leaves the element's setting as it was.
    if (const auto read = convert::parseNumber(value))
        (element.*set)(float(*read));
}

template <class Option, auto set> void option(Text &element, const std::string &name) {
    // Comparing the name again demands the exact spelling: "Center" counts, "center" doesn't.
    if (const auto member = parseEnum<Option>(name); member && enumName(*member) == name)
        (element.*set)(*member);
}

template <class Asset, auto set> void resource(Text &element, const std::string &path) {
    if (const auto asset = Helpers::ResourceLoad<Asset>(path))
        (element.*set)(asset);
    else
        log::warning("A text's style names " + path + ", which doesn't exist");
}

void margins(Text &element, const std::string &value) {
    const auto parts = splitFieldText(value, ',');
    glm::vec4 sides;
    for (int side = 0; side < 4; ++side) {
        const auto width = std::size_t(side) < parts.size() ? convert::parseNumber(parts[side]) : std::nullopt;
        // The margins are set only when four numbers were read, so "1,2,3" changes nothing; a
        // fifth part is ignored.
        if (!width)
            return;
        sides[side] = float(*width);
    }
    element.setMargins(sides);
}

// "hori_mapping", "vert_mapping", "visible_descender" and "extra_padding" are accepted and change nothing: our letters
// have no textures, and always get the room that their outlines and descenders need.
constexpr std::pair<std::string_view, Setting> settings[] = {
    {"font_asset", resource<Font, &Text::setFont>},
    {"font_material", resource<Material, &Text::setMaterial>},
    {"auto_size", flag<&Text::setAutoSize>},
    {"auto_size_min", number<&Text::setSmallestSize>},
    {"auto_size_max", number<&Text::setLargestSize>},
    {"font_size", number<&Text::setSize>},
    {"character_spacing", number<&Text::setCharacterSpacing>},
    {"line_spacing", number<&Text::setLineSpacing>},
    {"word_spacing", number<&Text::setWordSpacing>},
    {"paragraph_spacing", number<&Text::setParagraphSpacing>},
    {"alignment", option<TextAlignment, &Text::setAlignment>},
    {"wrapping", flag<&Text::setWrap>},
    {"overflow", option<TextOverflow, &Text::setOverflow>},
    {"margins", margins},
    {"rich_text", flag<&Text::setMarkup>},
    {"ray_cast", flag<&Text::setTakesTaps>},
    {"parse_esc_character", flag<&Text::setEscapes>},
    {"enable_kerning", flag<&Text::setKerning>},
};

void applyStyle(Text &element, const ValueMap &style) {
    // Set before the entries, so that the style's own "overflow" can replace it. The entries
    // follow the order of the table, not that of the style.
    element.setOverflow(TextOverflow::Ellipsis);
    for (const auto &[key, set] : settings)
        if (const Value *value = style.find(key))
            set(element, convert::toText(*value));
}

} // namespace

void RichTextExtensions::SetPlainText(const Ref<Text> &element, const Value &value) {
    // Both switches outlast this call. SetTextProperties changes them only through the style
    // entries "rich_text" and "parse_esc_character".
    element->setMarkup(false);
    element->setEscapes(false);
    element->setText(convert::toText(value));
}

void RichTextExtensions::SetTextProperties(const Ref<Text> &element, const Value &raw) {
    const Value parsed = mayBeJsonObject(raw.text()) ? json::decode(raw.text()) : raw;
    if (!parsed.isMap())
        return element->setText(convert::toText(raw));
    element->setText(chooseText(parsed.map()));
    applyStyle(*element, parsed["style"].map());
}

std::string RichTextExtensions::Literal(std::string_view text) {
    // The word joiner has no width and isn't among the blanks that mayBeJsonObject skips, so the
    // brace is no longer the first character it finds.
    constexpr const char *invisible = "\u2060";
    return (mayBeJsonObject(text) ? invisible : "") + Markup::literal(text);
}
