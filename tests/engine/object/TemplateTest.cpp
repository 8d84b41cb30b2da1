#include "engine/object/Template.h"

#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/TextAsset.h"
#include "tests/support/EngineTest.h"

#include <filesystem>
#include <fstream>

using namespace engine;

namespace {

enum class Mood { Calm, Merry };

struct Step : Registered {
    REGISTERED;

public:
    int count = 0;
    std::string text;
};
REGISTER(Step, Registered) {
    field("count", &Step::count);
    field("text", &Step::text);
}

// A component with a field of every kind.
class Saloon : public Component {
    REGISTERED;

public:
    void setGuests(int count) { guests = count; }
    void close() { guests = 0; }

    int guests = 3;
    float rent = 1.5f;
    bool open = false;
    Mood mood = Mood::Calm;
    std::string sign;
    Colour colour;
    glm::vec2 place{0};
    Ref<SceneObject> door;
    Ref<Saloon> rival;
    std::vector<Ref<SceneObject>> tables;
    std::vector<Step> steps;
    std::map<std::string, int> prices;
    BoundEvent<> bell;
    BoundEvent<int> arrival;
};
REGISTER(Saloon, Component) {
    field("guests", &Saloon::guests);
    field("rent", &Saloon::rent);
    field("open", &Saloon::open);
    field("mood", &Saloon::mood);
    field("sign", &Saloon::sign);
    field("colour", &Saloon::colour);
    field("place", &Saloon::place);
    field("door", &Saloon::door);
    field("rival", &Saloon::rival);
    field("tables", &Saloon::tables);
    field("steps", &Saloon::steps);
    field("prices", &Saloon::prices);
    field("bell", &Saloon::bell);
    field("arrival", &Saloon::arrival);
    method("setGuests", &Saloon::setGuests);
    method("close", &Saloon::close);
}

class TemplateTest : public EngineTest {
protected:
    TemplateTest() {
        std::filesystem::create_directories(folder + "/templates/ui");
        Resources::setFolders({folder});
    }
    ~TemplateTest() override { std::filesystem::remove_all(folder); }

    void write(const std::string &path, const std::string &xml) {
        std::ofstream(folder + "/templates/" + path + ".xml") << xml;
    }

    std::string folder = testing::TempDir() + "templates" + std::to_string(getpid());
};

} // namespace

TEST_F(TemplateTest, FieldsOfEveryKindReachTheCopy) {
    write("town", R"xml(<object name="town" size="400 300" at="topRight" x="-20" y="-10">
        <Saloon guests="5" rent="2.25" open="true" mood="Merry" sign="Howdy {0}" colour="#FF0000" place="3 4"
                door="#door" rival="#rival" tables="#door, #rival" bell="#rival.close; #town.setGuests(9)"
                arrival="#rival.setGuests($)">
            <steps><Step count="1" text="a"/><Step count="2" text="b"/></steps>
            <prices><entry key="soup" value="3"/><entry key="pie">4</entry></prices>
        </Saloon>
        <object name="door" hidden="true"/>
        <object name="rival"><Saloon/></object>
    </object>)xml");
    const Ref<SceneObject> town = Template::load("town")->make();
    EXPECT_EQ(complaints, std::vector<std::string>());
    EXPECT_EQ(town->name(), "town");
    EXPECT_EQ(town->transform().anchorMin(), glm::vec2(1, 1));
    EXPECT_EQ(town->transform().anchoredPosition(), glm::vec2(-20, -10));

    const Ref<Saloon> saloon = town->component<Saloon>();
    const Ref<Saloon> rival = town->child("rival")->component<Saloon>();
    EXPECT_EQ(saloon->guests, 5);
    EXPECT_EQ(saloon->rent, 2.25f);
    EXPECT_TRUE(saloon->open);
    EXPECT_EQ(saloon->mood, Mood::Merry);
    EXPECT_EQ(saloon->sign, "Howdy {0}");
    EXPECT_EQ(saloon->colour, Colour::rgb(0xFF0000));
    EXPECT_EQ(saloon->place, glm::vec2(3, 4));
    EXPECT_EQ(saloon->door, town->child("door"));
    EXPECT_FALSE(saloon->door->isShown());
    EXPECT_EQ(saloon->rival, rival);
    EXPECT_EQ(saloon->tables, (std::vector<Ref<SceneObject>>{town->child("door"), town->child("rival")}));
    ASSERT_EQ(saloon->steps.size(), 2u);
    EXPECT_EQ(saloon->steps[1].text, "b");
    EXPECT_EQ(saloon->prices, (std::map<std::string, int>{{"soup", 3}, {"pie", 4}}));

    saloon->bell.raise();
    EXPECT_EQ(rival->guests, 0);
    EXPECT_EQ(saloon->guests, 9);
    saloon->arrival.raise(12);
    EXPECT_EQ(rival->guests, 12);
}

TEST_F(TemplateTest, AUsedTemplateTakesParametersAndAdditions) {
    write("ui/door", R"xml(<object name="door" size="100 50">
        <Saloon sign="{label:closed}" bell="{click}" rival="#bar"/>
        <object name="bar"><Saloon guests="{guests:1}"/></object>
    </object>)xml");
    write("street", R"xml(<object name="street">
        <Saloon guests="1"/>
        <object name="bar"/>
        <use template="ui/door" name="left" x="5" label="Push" click="#street.close" guests="8">
            <Saloon rent="7"/>
            <object name="mat"/>
        </use>
        <use template="ui/door"/>
    </object>)xml");
    const Ref<SceneObject> street = Template::load("street")->make();
    EXPECT_EQ(complaints, std::vector<std::string>());
    const Ref<SceneObject> left = street->child("left");
    ASSERT_TRUE(left.exists());
    EXPECT_EQ(left->transform().anchoredPosition().x, 5);
    EXPECT_EQ(left->components<Saloon>().size(), 1u);
    EXPECT_EQ(left->component<Saloon>()->sign, "Push");
    EXPECT_EQ(left->component<Saloon>()->rent, 7);
    EXPECT_EQ(left->component<Saloon>()->rival->guests, 8);
    EXPECT_TRUE(left->child("mat").exists());
    EXPECT_EQ(street->child("door")->component<Saloon>()->sign, "closed");
    left->component<Saloon>()->bell.raise();
    EXPECT_EQ(street->component<Saloon>()->guests, 0);
}

TEST_F(TemplateTest, EveryProblemIsNamedWithItsLine) {
    write("ui/loop", R"xml(<object><use template="ui/loop"/></object>)xml");
    write("broken", "<object name=\"a\" colour=\"red\">\n"
                    "  <Salon/>\n"
                    "  <Saloon guest=\"1\"\n"
                    "          guests=\"many\" door=\"#nowhere\" bell=\"#a.jump\"/>\n"
                    "  <use template=\"missing\"/>\n"
                    "  <use template=\"ui/loop\"/>\n"
                    "</object>");
    const Ref<Template> broken = Template::load("broken");
    ASSERT_TRUE(broken.exists());
    const char *expected[] = {
        "broken.xml:1: objects have no attribute colour",  "broken.xml:2: there is no component class Salon",
        "broken.xml:5: there is no template missing",      "loop.xml:1: the template ui/loop uses itself",
        "broken.xml:3: Saloon has no field guest",         "broken.xml:3: Saloon.guests can't be \"many\"",
        "broken.xml:3: Saloon.door can't be \"#nowhere\"", "broken.xml:3: Saloon.bell can't be \"#a.jump\""};
    ASSERT_EQ(broken->problems().size(), std::size(expected));
    for (std::size_t i = 0; i < std::size(expected); ++i)
        EXPECT_TRUE(broken->problems()[i].ends_with(expected[i])) << broken->problems()[i];
    EXPECT_EQ(broken->make()->component<Saloon>()->guests, 3);

    write("cut", "<object>\n<object>");
    EXPECT_FALSE(Template::load("cut").exists());
    EXPECT_FALSE(Template::load("absent").exists());
    EXPECT_FALSE(Template::load("../../etc/passwd").exists());
}

TEST_F(TemplateTest, PathsIgnoreLetterCaseAndTheirFolder) {
    write("ui/Board", "<object name=\"Board\"/>");
    std::filesystem::create_directories(folder + "/texts");
    std::ofstream(folder + "/texts/Greeting.txt") << "Howdy";
    for (const char *path : {"ui/board", "UI/BOARD", "templates/ui/Board", "/ui/Board"})
        EXPECT_TRUE(Template::load(path).exists()) << path;
    EXPECT_EQ(Template::load("ui/board"), Template::load("UI/Board"));
    EXPECT_EQ(Resources::load<TextAsset>("greeting")->text, "Howdy");
    EXPECT_FALSE(Resources::load<TextAsset>("ui/board").exists());
}
