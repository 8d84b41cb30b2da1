#pragma once

#include "engine/draw/Graphic.h"
#include "engine/layout/ILayoutElement.h"
#include "engine/text/TextLayout.h"
#include "engine/value/Value.h"

#include <array>

namespace engine {

// A text on the screen: a label, a number that counts, a paragraph with colours, links and emoji. Everything may change
// at any time; what stays the same costs nothing. A character is what a reader perceives as one; tags don't count.
class Text : public Graphic, public ILayoutElement {
    REGISTERED;

public:
    const std::string &text() const { return _text; }
    void setText(std::string_view text); // as it stands, and without a key from now on
    // Shows the words of a key with the values put in, and follows a change of language; see Translations.h. Templates
    // write text="@KEY", and "@@" for a text that really begins with "@".
    void setKey(std::string_view key, std::vector<Value> values = {});
    const std::string &key() const { return _key; }

    const Ref<Font> &font() const { return _style.font; }
    void setFont(const Ref<Font> &font) { change(_style.font, font); } // none restores the standard one
    float size() const { return _style.size; }
    void setSize(float size) { change(_style.size, size); }
    TextAlignment alignment() const { return _style.alignment; }
    void setAlignment(TextAlignment alignment) { change(_style.alignment, alignment); }
    TextOverflow overflow() const { return _style.overflow; }
    void setOverflow(TextOverflow overflow) { change(_style.overflow, overflow); }
    bool wrap() const { return _style.wrap; }
    void setWrap(bool wrap) { change(_style.wrap, wrap); }
    bool markup() const { return _style.markup; } // off: tags are shown, as in what players write
    void setMarkup(bool markup) { change(_style.markup, markup); }
    bool mayBeCut() const { return _mayBeCut; } // its author expects words of any length, such as a player's name
    bool escapes() const { return _style.escapes; }
    void setEscapes(bool escapes) { change(_style.escapes, escapes); }
    bool kerning() const { return _style.kerning; }
    void setKerning(bool kerning) { change(_style.kerning, kerning); }

    // The largest size between the bounds at which the text fits its rectangle.
    bool autoSize() const { return _style.autoSize; }
    void setAutoSize(bool autoSize) { change(_style.autoSize, autoSize); }
    float smallestSize() const { return _style.smallestSize; }
    void setSmallestSize(float size) { change(_style.smallestSize, size); }
    float largestSize() const { return _style.largestSize; } // 0 stands for the text's size
    void setLargestSize(float size) { change(_style.largestSize, size); }

    // In hundredths of the font size.
    float characterSpacing() const { return _style.characterSpacing; }
    void setCharacterSpacing(float spacing) { change(_style.characterSpacing, spacing); }
    float wordSpacing() const { return _style.wordSpacing; }
    void setWordSpacing(float spacing) { change(_style.wordSpacing, spacing); }
    float lineSpacing() const { return _style.lineSpacing; }
    void setLineSpacing(float spacing) { change(_style.lineSpacing, spacing); }
    float paragraphSpacing() const { return _style.paragraphSpacing; }
    void setParagraphSpacing(float spacing) { change(_style.paragraphSpacing, spacing); }
    glm::vec4 margins() const { return _style.margins; } // left, top, right, bottom
    void setMargins(glm::vec4 margins) { change(_style.margins, margins); }

    // --- Characters, for effects that go letter by letter: none of this lays the text out anew ---
    std::size_t characterCount() const;
    bool isVisible(std::size_t character) const; // spaces and what was cut off are not
    bool isCut() const;                          // whether the overflow has cut something off
    // Lower left, upper left, upper right, lower right. They stay until the text or its style changes.
    void setCharacterColours(std::size_t character, const std::array<Colour, 4> &colours);
    // Shows the first characters alone; the others keep their room.
    std::size_t shownCharacters() const { return _shownCharacters; }
    void setShownCharacters(std::size_t count);
    static constexpr std::size_t allCharacters = std::size_t(-1);

    // --- Places ---
    // The id of the link at a point of the screen; empty where there is none.
    std::string linkAt(glm::vec2 screenPoint) const;
    // A character's place in the text's own units: its advance wide and its line high.
    Rect characterPlace(std::size_t character) const;
    // The rectangle on the screen that holds the character, however the text is turned.
    Rect characterOnScreen(std::size_t character) const;
    // Where a caret stands that is nearest to a point in own units: before that character, or behind the last.
    std::size_t caretAt(glm::vec2 point) const;
    // The caret before that character: its lower end and its height.
    Rect caretPlace(std::size_t character) const;

    // Only a text with links does; the others let taps through to what lies behind them.
    bool takesTaps() const override;

    // What the text needs in a line of its own, margins included.
    float preferredWidth() const override;
    float preferredHeight(float width) const override;

    std::string inWords() const override; // without tags

protected:
    void fill(Mesh &mesh, const Rect &area) override;

private:
    friend class Translations;

    std::string authoredText() const;
    void setAuthoredText(std::string_view text);
    void translate();
    void show(std::string_view text);
    template <class T> void change(T &setting, const T &value) {
        if (setting == value)
            return;
        setting = value;
        restyle();
    }
    void restyle();
    const TextLayout &shaped() const;
    const TextLayout &placed() const;

    std::string _text;
    std::string _key;
    std::vector<Value> _keyValues;
    bool _followsTranslations = false;
    TextStyle _style;
    bool _mayBeCut = false;
    std::size_t _shownCharacters = allCharacters;
    std::vector<std::pair<std::size_t, std::array<Colour, 4>>> _colours; // by character, in order

    mutable TextLayout _layout;
    mutable bool _isShaped = false;
    mutable bool _isPlaced = false;
    mutable Rect _area;
};

} // namespace engine
