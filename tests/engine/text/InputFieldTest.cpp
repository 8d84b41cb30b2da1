#include "engine/text/InputField.h"

#include "engine/draw/Canvas.h"
#include "engine/draw/HitArea.h"
#include "engine/input/Input.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class InputFieldTest : public EngineTest {
protected:
    InputFieldTest() {
        canvas->add<Canvas>();
        field = make("field", {0, 0});
        field->change.listen(nobody, [this](const std::string &text) { events += "change " + text + ";"; });
        field->submit.listen(nobody, [this](const std::string &text) { events += "submit " + text + ";"; });
        field->endEdit.listen(nobody, [this](const std::string &text) { events += "end " + text + ";"; });
        frame();
    }

    Ref<InputField> make(const char *name, glm::vec2 place) {
        const Ref<SceneObject> object = SceneObject::make(name, canvas);
        object->transform().makeRect();
        object->transform().setSizeDelta({400, 100});
        object->transform().setAnchoredPosition(place);
        const Ref<SceneObject> label = SceneObject::make("label", object);
        label->transform().makeRect();
        label->transform().setAnchors({0, 0}, {1, 1});
        label->transform().setOffsets({0, 0}, {0, 0});
        label->add<Text>();
        object->add<HitArea>();
        return object->add<InputField>();
    }

    // Words in brackets are keys, with their modifiers: "abc{Left}{Left Shift+Right}d".
    void write(std::string_view script) {
        while (!script.empty()) {
            const std::size_t end =
                script.starts_with('{') ? script.find('}') : std::min(script.find('{'), script.size());
            if (script.starts_with('{'))
                press(script.substr(1, end - 1));
            else
                Input::textTyped(script.substr(0, end));
            script.remove_prefix(end + script.starts_with('{'));
        }
        play(0.1); // "Return" waits for the frame after the text before it
    }

    void press(std::string_view keys) {
        const std::size_t plus = keys.find('+');
        Input::keyPressed(keys.substr(0, plus));
        if (plus != std::string_view::npos)
            press(keys.substr(plus + 1));
        Input::keyReleased(keys.substr(0, plus));
    }

    void tap(glm::vec2 point) {
        Input::pointerPressed(0, point);
        frame();
        Input::pointerReleased(0, point);
        frame();
    }

    Ref<SceneObject> canvas = SceneObject::make("canvas");
    Ref<InputField> field;
    std::string events;
};

} // namespace

TEST_F(InputFieldTest, ADragSelects) {
    field->setTextSilently("howdy");
    frame();
    const glm::vec2 middle(field->object().transform().toWorld()[3]);
    Input::pointerPressed(0, middle - glm::vec2(190, 0));
    frame();
    Input::pointerMoved(0, middle + glm::vec2(190, 0));
    frame();
    Input::pointerReleased(0, middle + glm::vec2(190, 0));
    frame();
    EXPECT_TRUE(field->isFocused());
    EXPECT_EQ(field->selectedText(), "howdy");
    write("x");
    EXPECT_EQ(field->text(), "x");
}

TEST_F(InputFieldTest, KeysEditTheText) {
    struct Case {
        const char *keys;
        const char *text;
        std::size_t caret;
    };
    const Case cases[] = {
        {"howdy", "howdy", 5},
        {"abc{Left}{Backspace}x", "axc", 2},
        {"abc{Home}{Delete}", "bc", 0},
        {"abc{Home}{Left}{Backspace}{End}{Right}{Delete}d", "abcd", 4},
        {"a👨‍👩‍👧{Backspace}b", "ab", 2}, // one character, whatever it is made of
        {"e\u0301x{Left}{Left}{Delete}", "x", 0},
        {"abcd{Left Shift+Left}{Left Shift+Left}x", "abx", 3},
        {"abc{Left Ctrl+A}x", "x", 1},
        {"abc{Left Ctrl+A}{Left}x", "xabc", 1},
        {"abc{Left Ctrl+Right Alt+A}ą", "abcą", 4}, // AltGr, as Windows sends it
        {"a\r\nb\t\xFF", "a b", 3},                 // one line, no control characters, nothing broken
        {"\n第一\n\n\t第二 \r\n第三\n", "第一 第二 第三", 8},
        {"\u2068דוד\u2069{Backspace}", "דו", 2},
    };
    for (const Case &each : cases) {
        field->setTextSilently("");
        field->focus();
        write(each.keys);
        EXPECT_EQ(field->text(), each.text) << each.keys;
        EXPECT_EQ(field->caret(), each.caret) << each.keys;
        EXPECT_EQ(field->label()->text(), each.text);
    }
}

TEST_F(InputFieldTest, TheLimitCountsSixteenBitUnits) {
    field->setCharacterLimit(4);
    field->focus();
    write("abc😀d"); // the emoji counts two, and is never halved
    EXPECT_EQ(field->text(), "abc");
    field->setText("😀😀😀");
    EXPECT_EQ(field->text(), "😀😀");
}

TEST_F(InputFieldTest, TellsWhatHappens) {
    field->setText("a");
    field->setText("a");
    field->setTextSilently("b");
    EXPECT_EQ(std::exchange(events, {}), "change a;");
    field->focus();
    write("c{Return}d");
    EXPECT_EQ(std::exchange(events, {}), "change bc;end bc;submit bc;");
    EXPECT_FALSE(InputField::focused());
    field->focus();
    field->object().setActive(false);
    EXPECT_EQ(std::exchange(events, {}), "end bc;");
}

TEST_F(InputFieldTest, ASubmittedFieldCanKeepTheFocus) {
    field->submit.listen(nobody, [this](const std::string &) {
        field->setText("");
        field->focus();
    });
    field->focus();
    write("hi{Return}");
    write("again");
    EXPECT_EQ(field->text(), "again");
}

TEST_F(InputFieldTest, TapsMoveTheFocusAndTheCaret) {
    const Ref<InputField> other = make("other", {0, 300});
    field->setText("abcdef");
    frame();
    const Rect third = field->label()->characterOnScreen(2);
    tap({third.x + 1, third.centre().y});
    EXPECT_EQ(InputField::focused(), field);
    EXPECT_EQ(field->caret(), 2u);
    tap({960, 840});
    EXPECT_EQ(InputField::focused(), other);
    tap({10, 10});
    EXPECT_FALSE(InputField::focused());
    field->setInteractable(false);
    tap({960, 540});
    EXPECT_FALSE(InputField::focused());
}

TEST_F(InputFieldTest, LongLinesAndPagesScrollToTheCaret) {
    field->focus();
    write("A line that is much longer than its field and goes on");
    const Rect area = field->label()->object().transform().rect();
    const auto caretShows = [&] {
        const Rect caret = field->label()->caretPlace(field->caret());
        return caret.x >= area.x - 0.1f && caret.x <= area.right() + 0.1f && caret.y >= area.y - 0.1f &&
               caret.top() <= area.top() + 0.1f;
    };
    EXPECT_TRUE(caretShows());
    EXPECT_LT(field->label()->characterPlace(0).x, area.x);
    write("{Home}");
    EXPECT_TRUE(caretShows());

    field->setMultiline(true);
    field->label()->setAlignment(TextAlignment::TopLeft);
    write("{Left Ctrl+A}one{Return}two{Return}three{Return}four");
    EXPECT_EQ(field->text(), "one\ntwo\nthree\nfour");
    EXPECT_TRUE(caretShows());
    write("{Up}{Up}{Home}x");
    EXPECT_EQ(field->text(), "one\nxtwo\nthree\nfour");
    EXPECT_TRUE(caretShows());
}

TEST_F(InputFieldTest, PasswordsAreNotShown) {
    field->setPassword(true);
    field->setText("sécret");
    EXPECT_EQ(field->label()->text(), "••••••");
    EXPECT_EQ(field->text(), "sécret");
}
