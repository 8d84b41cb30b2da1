#include "engine/ui/Toggle.h"

#include "tests/engine/input/PlayerTest.h"

using namespace engine;

namespace {

class ToggleTest : public PlayerTest {
protected:
    Ref<Toggle> make(const char *name, float x) {
        const auto toggle = plate(name, canvas, {x, 0}, {100, 100})->add<Toggle>();
        toggle->change.listen(nobody, [this, name](bool on) {
            story += std::string(name) + (on ? "+" : "-");
            for (const Ref<Toggle> &other : all)
                others += other && other->isOn();
        });
        all.push_back(toggle);
        return toggle;
    }

    std::vector<Ref<Toggle>> all;
    std::string story;
    int others = 0;
};

} // namespace

TEST_F(ToggleTest, TellsOfChangesOnly) {
    const auto toggle = make("a", 0);
    tap({960, 540});
    EXPECT_TRUE(toggle->isOn());
    toggle->setOn(true);
    toggle->setOn(false);
    toggle->setOnSilently(true);
    EXPECT_EQ(story, "a+a-");
    toggle->setInteractable(false);
    tap({960, 540});
    EXPECT_TRUE(toggle->isOn());
}

TEST_F(ToggleTest, OneOfAGroupIsOn) {
    const auto group = canvas->add<ToggleGroup>();
    const auto a = make("a", -200), b = make("b", 0), c = make("c", 200);
    for (const auto &toggle : all)
        toggle->setGroup(group);
    a->setOn(true);
    EXPECT_EQ(std::exchange(story, {}), "a+");
    others = 0;
    tap({960, 540});
    EXPECT_EQ(std::exchange(story, {}), "b+a-");
    EXPECT_EQ(others, 2); // both events saw one toggle on
    tap({960, 540});
    EXPECT_TRUE(b->isOn()); // the one that is on stays on
    b->object().setActive(false);
    c->setOnSilently(true);
    EXPECT_FALSE(b->isOn());
    EXPECT_EQ(story, "");
}
