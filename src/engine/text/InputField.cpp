#include "engine/text/InputField.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "engine/text/InputMarks.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"

#include <SDL_clipboard.h>

namespace engine {

REGISTER(InputField, Control) {
    property("text", &InputField::text, &InputField::setTextSilently);
    field("label", &InputField::_label).required();
    field("placeholder", &InputField::_placeholder);
    field("multiline", &InputField::_multiline);
    field("password", &InputField::_password);
    field("characterLimit", &InputField::_characterLimit);
    field("change", &InputField::change);
    field("submit", &InputField::submit);
    field("endEdit", &InputField::endEdit);
    method("focus", &InputField::focus);
    method("release", &InputField::release);
}

static Static<Ref<InputField>> writing;

Ref<InputField> InputField::focused() {
    return *writing;
}

bool InputField::isFocused() const {
    return writing->get() == this;
}

void InputField::created() {
    Control::created();
    if (!_label)
        for (const Ref<Text> &text : object().componentsBelow<Text>(true))
            if (text != _placeholder && !_label)
                _label = text;
    refresh();
}

void InputField::fieldsWritten() {
    refresh();
}

// --- The text ---

void InputField::setText(std::string text) {
    const std::string before = _text;
    setTextSilently(std::move(text));
    if (_text != before)
        change.raise(_text);
}

void InputField::setTextSilently(std::string text) {
    text = unicode::clean(text);
    if (_characterLimit > 0)
        text = unicode::cut(text, std::size_t(_characterLimit));
    if (text == _text)
        return;
    _text = std::move(text);
    refresh();
}

void InputField::setMultiline(bool multiline) {
    _multiline = multiline;
    refresh();
}

void InputField::setPassword(bool password) {
    _password = password;
    refresh();
}

void InputField::setCharacterLimit(int units) {
    _characterLimit = units;
    if (units > 0)
        setText(_text);
}

void InputField::refresh() {
    _starts.clear();
    for (const std::string_view character : unicode::characters(_text))
        _starts.push_back(std::size_t(character.data() - _text.data()));
    _caret = std::min(_caret, length());
    _anchor = std::min(_anchor, length());
    if (_placeholder)
        _placeholder->setEnabled(_text.empty());
    if (!_label)
        return;
    _label->setMarkup(false);
    _label->setWrap(_multiline);
    _label->setOverflow(TextOverflow::Masking);
    if (_password) {
        std::string dots;
        for (std::size_t i = 0; i < length(); ++i)
            dots += "•";
        _label->setText(dots);
    } else {
        _label->setText(_text);
    }
    showCaret();
}

std::size_t InputField::startOf(std::size_t character) const {
    return character < length() ? _starts[character] : _text.size();
}

// What the player wrote.
void InputField::write(std::string text, std::size_t caret) {
    if (text == _text)
        return;
    _text = std::move(text);
    _caret = _anchor = caret;
    refresh();
    change.raise(_text);
}

// Words that stood on lines of their own stay apart.
static std::string inOneLine(std::string_view text) {
    std::string line;
    bool isBroken = false;
    for (const char byte : text) {
        if (byte == '\t' || byte == '\r' || byte == '\n') {
            isBroken = !line.empty() && line.back() != ' ';
            continue;
        }
        if (std::exchange(isBroken, false) && byte != ' ')
            line += ' ';
        line += byte;
    }
    return line;
}

void InputField::insert(std::string_view typed) {
    static const Pattern isolates(R"([\x{2066}-\x{2069}])"); // come along with names; no character for a caret
    std::string added = isolates.replaceAll(unicode::clean(typed), "");
    if (!_multiline)
        added = inOneLine(added);
    std::erase_if(added, [this](char byte) {
        return (byte >= 0 && byte < ' ' && !(_multiline && byte == '\n')) || byte == 0x7F;
    });
    const std::size_t from = startOf(std::min(_anchor, _caret)), to = startOf(std::max(_anchor, _caret));
    std::string text = _text.substr(0, from);
    const std::string rest = _text.substr(to);
    if (_characterLimit > 0) {
        const std::size_t limit = std::size_t(_characterLimit), kept = unicode::length(text) + unicode::length(rest);
        added = unicode::cut(added, limit - std::min(limit, kept));
    }
    if (added.empty())
        return;
    text += added;
    const std::size_t caret = unicode::characters(text).size();
    write(text + rest, caret);
}

void InputField::erase(std::size_t first, std::size_t end) {
    if (first < end)
        write(_text.substr(0, startOf(first)) + _text.substr(startOf(end)), first);
}

// --- The focus ---

void InputField::focus() {
    if (!isFocused()) {
        if (const Ref<InputField> other = *writing)
            other->release();
        *writing = this;
        Window::showKeyboard(true);
        _typedFrame = Time::frames();
        _taken = Input::typedText().size();
        if (_label) {
            const Ref<SceneObject> marks = SceneObject::make("caret", &_label->object());
            marks->transform().makeRect();
            marks->transform().setPivot(_label->object().transform().pivot());
            marks->transform().setAnchors({0, 0}, {1, 1});
            marks->transform().setOffsets({0, 0}, {0, 0});
            _marks = marks->add<InputMarks>();
            _marks->setTakesTaps(false);
        }
    }
    setCaret(length());
}

void InputField::release() {
    if (!isFocused())
        return;
    *writing = nullptr;
    Window::showKeyboard(false);
    if (_marks) {
        _marks->object().destroy();
        _label->setMargins({}); // a long text shows its beginning again
    }
    endEdit.raise(_text);
}

void InputField::disabled() {
    Control::disabled();
    release();
}

std::size_t InputField::caretUnder(glm::vec2 point) const {
    return _label ? _label->caretAt(glm::vec2(_label->object().transform().toLocal(glm::vec3(point, 0)))) : _caret;
}

void InputField::pointerClick(PointerEvent &event) {
    if (!isReallyInteractable() || event.dragged)
        return;
    if (!isFocused())
        focus();
    setCaret(caretUnder(event.position));
}

// A drag selects. In a list it moves the list instead, unless the player is writing here already.
void InputField::beginDrag(PointerEvent &event) {
    const Ref<ScrollView> list = ScrollView::around(object());
    _isSelecting = isReallyInteractable() && (isFocused() || !list);
    if (!_isSelecting) {
        if (list)
            list->beginDrag(event);
        return;
    }
    if (!isFocused())
        focus();
    select(caretUnder(event.pressPosition), caretUnder(event.position));
}

void InputField::drag(PointerEvent &event) {
    if (_isSelecting)
        select(_anchor, caretUnder(event.position));
    else if (const Ref<ScrollView> list = ScrollView::around(object()))
        list->drag(event);
}

void InputField::endDrag(PointerEvent &event) {
    if (_isSelecting)
        _isSelecting = false;
    else if (const Ref<ScrollView> list = ScrollView::around(object()))
        list->endDrag(event);
}

void InputField::update() {
    if (!isFocused())
        return;
    takeTyped();
    if (std::exchange(_caretMoved, false) && _multiline)
        scrollViewToCaret();
    const auto &touches = Input::touches();
    const bool tapped = std::any_of(touches.begin(), touches.end(),
                                    [](const Touch &touch) { return touch.phase == TouchPhase::Began; });
    if (!isReallyInteractable() || (tapped && !Input::isPointerOver(object())))
        release();
    else if (_marks)
        _marks->showCaret(std::fmod(Time::unscaled() - _blinksSince, 1.0) < 0.5);
}

// --- Keys ---

// Keys and texts may mix within a frame: what was typed before a key is written before the key acts.
void InputField::takeTyped() {
    if (_typedFrame != Time::frames()) {
        _typedFrame = Time::frames();
        _taken = 0;
    }
    const std::string typed = Input::typedText().substr(std::min(_taken, Input::typedText().size()));
    _taken += typed.size();
    if (!typed.empty())
        insert(typed);
}

void InputField::keyDown(const KeyEvent &event) {
    if (!isFocused())
        return;
    takeTyped();
    if (event.isShortcut())
        return shortcut(event);
    const std::string &key = event.key;
    const bool hasSelection = _anchor != _caret;
    if (key == "Backspace" || key == "Delete") {
        if (hasSelection)
            eraseSelection();
        else if (key == "Delete")
            erase(_caret, std::min(_caret + 1, length()));
        else if (_caret > 0)
            erase(_caret - 1, _caret);
    } else if (key == "Left") {
        move(hasSelection && !event.shift ? std::min(_anchor, _caret) : _caret - (_caret > 0), event.shift);
    } else if (key == "Right") {
        move(hasSelection && !event.shift ? std::max(_anchor, _caret) : _caret + 1, event.shift);
    } else if (key == "Up" || key == "Down") {
        move(lineAway(key == "Up" ? -1 : 1), event.shift);
    } else if (key == "Home" || key == "End") {
        move(lineEnd(key == "End"), event.shift);
    } else if (key == "Return" || key == "Keypad Enter") {
        if (_multiline)
            return insert("\n");
        // A handler may give the field the focus again.
        release();
        submit.raise(_text);
    } else if (key == "Escape") {
        release();
    }
}

void InputField::shortcut(const KeyEvent &event) {
    if (event.key == "A") {
        select(0, length());
    } else if (event.key == "V") {
        char *const clipboard = SDL_GetClipboardText();
        insert(clipboard ? clipboard : "");
        SDL_free(clipboard);
    } else if ((event.key == "C" || event.key == "X") && !_password && _anchor != _caret) {
        SDL_SetClipboardText(selectedText().c_str());
        if (event.key == "X")
            eraseSelection();
    }
}

void InputField::move(std::size_t caret, bool selects) {
    caret = std::min(caret, length());
    select(selects ? _anchor : caret, caret);
}

std::size_t InputField::lineAway(int lines) const {
    if (!_label || !_multiline)
        return lines < 0 ? 0 : length();
    const Rect place = _label->caretPlace(_caret);
    const std::size_t there = _label->caretAt({place.x, place.centre().y - float(lines) * place.height});
    // On the first and the last line there is no other one to go to.
    return _label->caretPlace(there).y == place.y ? (lines < 0 ? 0 : length()) : there;
}

std::size_t InputField::lineEnd(bool end) const {
    if (!_label || !_multiline)
        return end ? length() : 0;
    const float far = 1e6f;
    return _label->caretAt({end ? far : -far, _label->caretPlace(_caret).centre().y});
}

// --- The caret ---

void InputField::select(std::size_t anchor, std::size_t caret) {
    _anchor = std::min(anchor, length());
    _caret = std::min(caret, length());
    showCaret();
}

std::string InputField::selectedText() const {
    const std::size_t from = startOf(std::min(_anchor, _caret)), to = startOf(std::max(_anchor, _caret));
    return _text.substr(from, to - from);
}

void InputField::showCaret() {
    if (!_marks)
        return;
    scrollToCaret();
    _caretMoved = true;
    std::vector<Rect> selection;
    for (std::size_t i = std::min(_anchor, _caret); i < std::max(_anchor, _caret); ++i)
        selection.push_back(_label->characterPlace(i));
    _marks->show(_label->caretPlace(_caret), std::move(selection));
    _marks->showCaret(true);
    _blinksSince = Time::unscaled();
}

// A field that grows with its text stands in a scroll view, which has to follow.
void InputField::scrollViewToCaret() {
    const Ref<ScrollView> view = ScrollView::around(object());
    if (!view || !view->content() || !_label)
        return;
    const Transform &window = view->viewport()->transform();
    const auto inWindow = [&](float y) { return window.toLocal(_label->object().transform().toWorld({0, y, 0})).y; };
    const Rect area = window.rect(), caret = _label->caretPlace(_caret);
    const float up = std::max(0.0f, area.y - inWindow(caret.y)) + std::min(0.0f, area.top() - inWindow(caret.top()));
    Transform &content = view->content()->transform();
    content.setAnchoredPosition(content.anchoredPosition() + glm::vec2(0, up));
}

// Long content moves by its margins, so that the caret is always seen and no room stays empty at the end.
void InputField::scrollToCaret() {
    const Rect area = _label->object().transform().rect();
    const Rect caret = _label->caretPlace(_caret), end = _label->caretPlace(length());
    glm::vec4 margins = _label->margins();
    float aside = std::clamp(area.right() - end.x, 0.0f, std::max(-margins.x, 0.0f));
    float down = std::clamp(end.y - area.y, 0.0f, std::max(-margins.y, 0.0f));
    aside += std::min(0.0f, area.right() - caret.x - aside) + std::max(0.0f, area.x - caret.x - aside);
    down += std::min(0.0f, caret.y - down - area.y) + std::max(0.0f, caret.top() - down - area.top());
    if (aside == 0 && down == 0)
        return;
    margins += glm::vec4(aside, down, -aside, -down);
    _label->setMargins(margins);
}

} // namespace engine
