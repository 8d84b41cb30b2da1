#pragma once

#include "engine/input/KeyEvent.h"
#include "engine/object/BoundEvent.h"
#include "engine/text/Text.h"
#include "engine/ui/Control.h"

namespace engine {

class InputMarks;

// Where the player writes: a line, a page or a password. Its label shows what was written, and its placeholder is seen
// while that is empty. A tap, or `focus`, makes it take what is typed; one field at a time does. The caret stands
// between characters as a reader perceives them.
class InputField : public Control,
                   public IPointerClick,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IKeyListener {
    REGISTERED;

public:
    const std::string &text() const { return _text; }
    // Raises `change` when the text is another one.
    void setText(std::string text);
    void setTextSilently(std::string text);

    bool multiline() const { return _multiline; }
    void setMultiline(bool multiline);
    bool password() const { return _password; } // shows dots
    void setPassword(bool password);
    int characterLimit() const { return _characterLimit; } // in 16-bit units; 0 for none
    void setCharacterLimit(int units);
    const Ref<Text> &label() const { return _label; }
    const Ref<Text> &placeholder() const { return _placeholder; }

    void focus(); // with the caret at the end
    void release();
    bool isFocused() const;
    static Ref<InputField> focused(); // none when nobody writes

    std::size_t caret() const { return _caret; } // how many characters stand before it
    std::size_t length() const { return _starts.size(); }
    // The selection reaches from the anchor to the caret.
    void setCaret(std::size_t caret) { select(caret, caret); }
    void select(std::size_t anchor, std::size_t caret);
    std::string selectedText() const;

    BoundEvent<std::string> change;
    BoundEvent<std::string> submit; // Return, in a field of one line
    BoundEvent<std::string> endEdit;

    void created() override;
    void update() override;
    void disabled() override;
    void pointerClick(PointerEvent &event) override;
    void beginDrag(PointerEvent &event) override;
    void drag(PointerEvent &event) override;
    void endDrag(PointerEvent &event) override;
    void keyDown(const KeyEvent &event) override;
    void fieldsWritten() override;

private:
    std::size_t caretUnder(glm::vec2 point) const;
    void takeTyped();
    void insert(std::string_view text);
    void erase(std::size_t first, std::size_t end);
    void eraseSelection() { erase(std::min(_anchor, _caret), std::max(_anchor, _caret)); }
    void shortcut(const KeyEvent &event);
    void move(std::size_t caret, bool selects);
    std::size_t lineAway(int lines) const;
    std::size_t lineEnd(bool end) const;
    std::size_t startOf(std::size_t character) const;
    void write(std::string text, std::size_t caret);
    void refresh();
    void showCaret();
    void scrollToCaret();
    void scrollViewToCaret();

    std::string _text;
    Ref<Text> _label;
    Ref<Text> _placeholder;
    bool _multiline = false;
    bool _password = false;
    int _characterLimit = 0;

    std::vector<std::size_t> _starts; // of its characters
    std::size_t _caret = 0;
    std::size_t _anchor = 0;
    bool _caretMoved = false;
    bool _isSelecting = false; // by a drag
    Ref<InputMarks> _marks;
    double _blinksSince = 0;
    std::uint64_t _typedFrame = 0; // in which the first `_taken` typed bytes are written already
    std::size_t _taken = 0;
};

} // namespace engine
