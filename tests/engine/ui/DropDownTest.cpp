#include "engine/ui/DropDown.h"

#include "engine/layout/ContentFitter.h"
#include "engine/layout/VerticalGroup.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

class DropDownTest : public PlayerTest {
protected:
    // A field of 300 x 100 with a list of up to 250 units below it, whose options are 100 high.
    DropDownTest() {
        const auto field = plate("field", canvas, {0, 0}, {300, 100});
        const auto caption = place("caption", field, {0, 0}, {300, 100})->add<Text>();
        caption->setTakesTaps(false);
        caption->setText("Choose");
        const auto list = plate("list", field, {0, -175}, {300, 250});
        const auto content = place("content", list, {0, 0}, {300, 250});
        content->transform().setAnchors({0.5f, 1}, {0.5f, 1});
        content->transform().setPivot({0.5f, 1});
        content->transform().setAnchoredPosition({0, 0});
        content->add<VerticalGroup>();
        content->add<ContentFitter>()->setFitsHeight(true);
        const auto option = plate("option", content, {0, 0}, {300, 100});
        option->add<Toggle>();
        place("label", option, {0, 0}, {300, 100})->add<Text>()->setTakesTaps(false);
        list->add<ScrollView>()->setContent(content);

        dropDown = field->add<DropDown>();
        set(dropDown, "index", -1);
        set(dropDown, "caption", Ref<Object>(caption));
        set(dropDown, "list", Ref<Object>(list));
        dropDown->created();
        dropDown->change.listen(nobody, [this](int index) { chosen.push_back(index); });
        this->caption = caption;
    }

    // The options in the open list, the one that is on in brackets.
    std::string shown() const {
        std::string text;
        const auto layer = Scene::find("dropDown");
        for (const Ref<Toggle> &toggle : layer ? layer->componentsBelow<Toggle>() : std::vector<Ref<Toggle>>()) {
            const std::string label = toggle->object().componentBelow<Text>()->text();
            text += toggle->isOn() ? "[" + label + "]" : label;
        }
        return text;
    }

    Ref<DropDown> dropDown;
    Ref<Text> caption;
    std::vector<int> chosen;
};

constexpr glm::vec2 field{960, 540};
constexpr glm::vec2 firstOption{960, 440}, secondOption{960, 340};

} // namespace

TEST_F(DropDownTest, AnOptionIsChosen) {
    tap(field);
    EXPECT_FALSE(dropDown->isOpen()); // there is nothing to choose
    dropDown->fill({"a", "b"});
    EXPECT_EQ(caption->text(), "Choose");
    tap(field);
    EXPECT_EQ(shown(), "ab");
    tap(firstOption);
    EXPECT_FALSE(dropDown->isOpen());
    EXPECT_EQ(caption->text(), "a");
    tap(field);
    EXPECT_EQ(shown(), "[a]b");
    tap(firstOption); // the same one again
    tap(field);
    tap(secondOption);
    EXPECT_EQ(chosen, (std::vector{0, 1}));
    dropDown->clear();
    EXPECT_EQ(dropDown->index(), 0);
    EXPECT_EQ(chosen.size(), 2u);
}

TEST_F(DropDownTest, TheListLiesAboveEverything) {
    int taps = 0;
    plate("cover", makeCanvas("front", 5), {0, -100}, {300, 100})->add<Button>()->click.listen(nobody, [&] { ++taps; });
    dropDown->fill({"a", "b"});
    tap(field);
    tap(firstOption);
    EXPECT_EQ(dropDown->index(), 0);
    tap(field);
    tap({100, 100}); // beside it
    EXPECT_FALSE(dropDown->isOpen());
    tap(firstOption);
    EXPECT_EQ(taps, 1);
    tap(field);
    dropDown->object().destroy();
    frame();
    EXPECT_FALSE(Scene::find("dropDown").exists());
}

TEST_F(DropDownTest, OpensAboveWhereThereIsNoRoomBelow) {
    dropDown->object().transform().setAnchoredPosition({0, -400});
    dropDown->fill({"a", "b"});
    tap({960, 140});
    tap({960, 240});
    EXPECT_EQ(dropDown->index(), 1);
}

TEST_F(DropDownTest, LongListsScrollAndShortOnesShrink) {
    dropDown->fill({"a"});
    tap(field);
    EXPECT_EQ(Input::under(secondOption).size(), 1u); // only what closes the list
    dropDown->fill({"a", "b", "c", "d", "e", "f"});
    tap(field);
    swipe(secondOption, secondOption + glm::vec2(0, 900), 0.2);
    play(2);
    tap({960, 290});
    EXPECT_EQ(chosen, std::vector{5});
    tap(field); // the list shows the choice
    tap({960, 390});
    EXPECT_EQ(chosen, (std::vector{5, 4}));
}
