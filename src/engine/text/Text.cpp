#include "engine/text/Text.h"

#include "engine/object/Register.h"
#include "engine/text/FontFace.h"
#include "engine/text/TextMesh.h"
#include "engine/text/Translations.h"

#include <limits>
#include <unicode/unistr.h>

namespace engine {

template <> struct FieldType<TextAlignment> : PlainFieldType<TextAlignment> {
    static constexpr const char *name = "Int32";
    static std::string form() { return formOfEnumeration(enumeration::names<TextAlignment>); }
    static bool read(const Value &value, FieldContext &, TextAlignment &out) {
        const auto lower = [](std::string_view text) {
            std::string letters(text);
            for (char &letter : letters)
                letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
            return letters == "centre" ? "center" : letters;
        };
        const std::string wanted = lower(value.text());
        for (int i = 0; i <= int(TextAlignment::Converted); ++i)
            if (value.isNumber() ? value.integer() == i : lower(enumName(TextAlignment(i))) == wanted) {
                out = TextAlignment(i);
                return true;
            }
        return false;
    }
    static Value write(TextAlignment value) { return enumName(value); }
};

REGISTER(Text, Graphic) {
    property("text", &Text::authoredText, &Text::setAuthoredText);
    property("font", &Text::font, &Text::setFont);
    property("size", &Text::size, &Text::setSize);
    property("align", &Text::alignment, &Text::setAlignment);
    property("overflow", &Text::overflow, &Text::setOverflow);
    property("wrap", &Text::wrap, &Text::setWrap);
    property("markup", &Text::markup, &Text::setMarkup);
    field("mayBeCut", &Text::_mayBeCut);
    property("escapes", &Text::escapes, &Text::setEscapes);
    property("kerning", &Text::kerning, &Text::setKerning);
    property("autoSize", &Text::autoSize, &Text::setAutoSize);
    property("smallestSize", &Text::smallestSize, &Text::setSmallestSize);
    property("largestSize", &Text::largestSize, &Text::setLargestSize);
    property("characterSpacing", &Text::characterSpacing, &Text::setCharacterSpacing);
    property("wordSpacing", &Text::wordSpacing, &Text::setWordSpacing);
    property("lineSpacing", &Text::lineSpacing, &Text::setLineSpacing);
    property("paragraphSpacing", &Text::paragraphSpacing, &Text::setParagraphSpacing);
    property("margins", &Text::margins, &Text::setMargins);
}

void Text::setText(std::string_view text) {
    _key.clear();
    show(text);
}

void Text::setKey(std::string_view key, std::vector<Value> values) {
    _key = key;
    _keyValues = std::move(values);
    if (!std::exchange(_followsTranslations, true))
        Translations::follow(this);
    translate();
}

std::string Text::authoredText() const {
    return !_key.empty() ? "@" + _key : _text.starts_with('@') ? "@" + _text : _text;
}

void Text::setAuthoredText(std::string_view text) {
    if (text.starts_with("@@"))
        setText(text.substr(1));
    else if (text.starts_with('@'))
        setKey(text.substr(1));
    else
        setText(text);
}

void Text::translate() {
    if (!_key.empty())
        show(Translations::words(_key, _keyValues));
}

void Text::show(std::string_view text) {
    if (text == _text)
        return;
    _text = text;
    restyle();
}

void Text::restyle() {
    _isShaped = false;
    _colours.clear();
    rebuild();
    object().layoutChanged();
}

// --- Layout ---

const TextLayout &Text::shaped() const {
    if (!_isShaped) {
        _layout.shape(_text, _style);
        _isShaped = true;
        _isPlaced = false;
    }
    return _layout;
}

const TextLayout &Text::placed() const {
    const Rect area = object().transform().rect();
    shaped();
    if (!_isPlaced || area != _area) {
        _layout.place(_style, area);
        _isPlaced = true;
        _area = area;
    }
    return _layout;
}

float Text::preferredWidth() const {
    shaped();
    return _layout.measure(_style, std::numeric_limits<float>::infinity()).x + _style.margins.x + _style.margins.z;
}

float Text::preferredHeight(float width) const {
    shaped();
    const glm::vec4 &margins = _style.margins;
    return _layout.measure(_style, std::max(0.0f, width - margins.x - margins.z)).y + margins.y + margins.w;
}

void Text::fill(Mesh &mesh, const Rect &area) {
    TextMesh(mesh, placed(), _style, area).draw(material().get(), _shownCharacters, _colours);
}

std::string Text::inWords() const {
    std::string words;
    icu::UnicodeString(false, shaped().markup().text.data(), std::int32_t(shaped().markup().text.size()))
        .findAndReplace("\n", " ")
        .findAndReplace(u"\u2068", u"") // the signs round a name
        .findAndReplace(u"\u2069", u"")
        .toUTF8String(words);
    return words;
}

// --- Characters ---

std::size_t Text::characterCount() const {
    return shaped().characters().size();
}

bool Text::isVisible(std::size_t character) const {
    const TextLayout &layout = placed();
    return character < layout.characters().size() && character < _shownCharacters &&
           !layout.characters()[character].isSpace && !layout.characters()[character].isCut;
}

bool Text::isCut() const {
    return std::ranges::any_of(placed().characters(), [](const auto &each) { return each.isCut && !each.isSpace; });
}

void Text::setCharacterColours(std::size_t character, const std::array<Colour, 4> &colours) {
    if (character >= characterCount())
        return;
    const auto place = std::lower_bound(_colours.begin(), _colours.end(), character,
                                        [](const auto &each, std::size_t index) { return each.first < index; });
    if (place != _colours.end() && place->first == character)
        place->second = colours;
    else
        _colours.insert(place, {character, colours});
    rebuild();
}

void Text::setShownCharacters(std::size_t count) {
    if (count == _shownCharacters)
        return;
    _shownCharacters = count;
    rebuild();
}

// --- Places ---

Rect Text::characterPlace(std::size_t index) const {
    const TextLayout &layout = placed();
    if (index >= layout.characters().size())
        return caretPlace(index);
    const FontFace &face = _style.typeface().face(false);
    const TextLayout::Character &character = layout.characters()[index];
    const TextLayout::Line &line = layout.lineOf(index);
    const float size = line.size * layout.scale();
    return {character.x, line.baseline - face.descent() * size, character.advance * layout.scale(),
            (face.ascent() + face.descent()) * size};
}

Rect Text::characterOnScreen(std::size_t character) const {
    const Rect place = characterPlace(character);
    glm::vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
    for (const glm::vec2 corner : {glm::vec2(place.x, place.y), glm::vec2(place.x, place.top()),
                                   glm::vec2(place.right(), place.y), glm::vec2(place.right(), place.top())}) {
        const glm::vec2 point(object().transform().toWorld(glm::vec3(corner, 0)));
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Text::takesTaps() const {
    const auto isLink = [](const Markup::Span &span) { return span.link >= 0; };
    return Graphic::takesTaps() && std::ranges::any_of(shaped().markup().spans, isLink);
}

std::string Text::linkAt(glm::vec2 screenPoint) const {
    const glm::vec2 point(object().transform().toLocal(glm::vec3(screenPoint, 0)));
    const TextLayout &layout = placed();
    for (std::size_t i = 0; i < layout.characters().size(); ++i) {
        const int link = layout.markup().spans[layout.characters()[i].span].link;
        if (link >= 0 && !layout.characters()[i].isCut && characterPlace(i).contains(point))
            return layout.markup().names[std::size_t(link)];
    }
    return {};
}

std::size_t Text::caretAt(glm::vec2 point) const {
    const TextLayout &layout = placed();
    const FontFace &face = _style.typeface().face(false);
    const auto bottomOf = [&](const TextLayout::Line &line) {
        return line.baseline - face.descent() * line.size * layout.scale();
    };
    const auto found = std::find_if(layout.lines().begin(), layout.lines().end(),
                                    [&](const TextLayout::Line &line) { return point.y >= bottomOf(line); });
    const TextLayout::Line &line = found == layout.lines().end() ? layout.lines().back() : *found;
    // The place behind a line's last character belongs to the next line.
    const bool isLast = &line == &layout.lines().back();
    const std::size_t end = isLast ? line.end : std::max(line.end, line.first + 1) - 1;
    std::size_t nearest = line.first;
    float distance = std::numeric_limits<float>::max();
    for (std::size_t i = line.first; i <= end; ++i)
        if (const float away = std::abs(caretPlace(i).x - point.x); away < distance) {
            distance = away;
            nearest = i;
        }
    return nearest;
}

Rect Text::caretPlace(std::size_t index) const {
    const TextLayout &layout = placed();
    const FontFace &face = _style.typeface().face(false);
    const auto &characters = layout.characters();
    index = std::min(index, characters.size());
    const TextLayout::Line &line = index < characters.size() ? layout.lineOf(index) : layout.lines().back();
    float x = line.left;
    if (line.end > line.first) {
        const bool isBehind = index == characters.size();
        const TextLayout::Character &character = characters[isBehind ? index - 1 : index];
        const bool isReversed = character.level % 2;
        x = character.x + (isReversed != isBehind ? character.advance * layout.scale() : 0);
    }
    const float size = line.size * layout.scale();
    return {x, line.baseline - face.descent() * size, 0, (face.ascent() + face.descent()) * size};
}

} // namespace engine
