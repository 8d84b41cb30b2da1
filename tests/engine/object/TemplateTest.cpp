/*
 * Writes template files to a folder of the test's own, builds objects from them and compares the
 * result field by field. Saloon and Step give the reader something to fill: the names registered
 * for them are the names that the XML uses. build() makes an object straight from XML text, while
 * Template::load() goes through the folder that the constructor hands to Resources. What the
 * reader cannot use ends up in complaints, so the tests of good templates expect that list to be
 * empty.
 */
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
    void setRival(Ref<Saloon> other) { rival = other; }
    void close() { guests = 0; }

    // The defaults matter: WhatIsWrongIsLeftOutAndTheRestIsBuilt expects 3 and 1.5 to survive
    // values that cannot be read.
    int guests = 3;
    float rent = 1.5f;
    bool open = false;
    Mood mood = Mood::Calm;
    std::string sign;
    Colour colour;
    glm::vec2 place{0};
    Ref<SceneObject> door;
    Ref<Saloon> rival;
    Ref<Template> next;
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
    field("next", &Saloon::next);
    field("tables", &Saloon::tables);
    field("steps", &Saloon::steps);
    field("prices", &Saloon::prices);
    field("bell", &Saloon::bell);
    field("arrival", &Saloon::arrival);
    method("setGuests", &Saloon::setGuests);
    method("setRival", &Saloon::setRival);
    method("close", &Saloon::close);
}

class TemplateTest : public EngineTest {
protected:
    TemplateTest() {
        std::filesystem::create_directories(folder + "/templates/ui");
        Resources::setFolders({folder});
    }
    ~TemplateTest() override { std::filesystem::remove_all(folder); }

    // The path has no extension and its folder must exist, as a stream that cannot open writes
    // nothing and says nothing. The constructor makes only templates/ui.
    void write(const std::string &path, const std::string &xml) {
        std::ofstream(folder + "/templates/" + path + ".xml") << xml;
    }

    // The process number keeps test runs side by side out of each other's files.
    std::string folder = testing::TempDir() + "templates" + std::to_string(getpid());
};

} // namespace

TEST_F(TemplateTest, FieldsOfEveryKindReachTheCopy) {
    // The raw string needs a delimiter of its own, as the )" after setGuests($ would end a plain
    // one.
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

    // The two actions run in turn: close() takes rival from its default 3 to 0, and setGuests(9)
    // replaces the 5 from the file.
    saloon->bell.raise();
    EXPECT_EQ(rival->guests, 0);
    EXPECT_EQ(saloon->guests, 9);
    // The $ in the template stands for the value raised, so 12 goes to rival.
    saloon->arrival.raise(12);
    EXPECT_EQ(rival->guests, 12);
}

TEST_F(TemplateTest, AUsedTemplateTakesParametersAndAdditions) {
    write("ui/door", R"xml(<object name="door" size="100 50">
        <parameters label="closed" click="" guests="1"/>
        <Saloon sign="{label}" bell="{click}" rival="#bar"/>
        <object name="bar"><Saloon guests="{guests}"/></object>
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
    // x is no parameter of the door, so it is read as a placement of the used object; label, click
    // and guests are parameters and replace the defaults.
    EXPECT_EQ(left->transform().anchoredPosition().x, 5);
    // The Saloon inside the use element adds its rent to the door's own Saloon instead of becoming
    // a second one.
    EXPECT_EQ(left->components<Saloon>().size(), 1u);
    EXPECT_EQ(left->component<Saloon>()->sign, "Push");
    EXPECT_EQ(left->component<Saloon>()->rent, 7);
    // #bar means the bar inside the door. The street has a bar too, but that one has no Saloon.
    EXPECT_EQ(left->component<Saloon>()->rival->guests, 8);
    EXPECT_TRUE(left->child("mat").exists());
    EXPECT_EQ(street->child("door")->component<Saloon>()->sign, "closed");
    left->component<Saloon>()->bell.raise();
    EXPECT_EQ(street->component<Saloon>()->guests, 0);
}

TEST_F(TemplateTest, ANameMeansAnObjectOfTheFileThatWroteIt) {
    write("ui/door", R"xml(<object name="door">
        <parameters click=""/>
        <Saloon door="#door" bell="#label.setActive(false); {click}"/>
        <object name="label"/>
    </object>)xml");
    write("ui/porch", R"xml(<object name="porch">
        <parameters click=""/>
        <use template="ui/door" name="front" click="{click}"/>
        <object name="label"/>
    </object>)xml");
    write("street", R"xml(<object name="street">
        <Saloon door="#label" tables="#porch/front/label"/>
        <use template="ui/porch" click="#label.setActive(true); #street.setRival(#porch/front)"/>
        <object name="label" hidden="true"/>
    </object>)xml");
    const Ref<SceneObject> street = Template::load("street")->make();
    EXPECT_EQ(complaints, std::vector<std::string>());
    const Ref<Saloon> own = street->component<Saloon>();
    const Ref<Saloon> front = street->child("porch/front")->component<Saloon>();
    EXPECT_EQ(own->door, street->child("label"));
    EXPECT_EQ(own->tables.at(0), street->child("porch/front/label"));
    // The door's root was renamed front, but #door in its file still means that root.
    EXPECT_EQ(front->door, street->child("porch/front"));

    // The door's own action hides the label inside the door. The rest of the bell came through
    // porch from street, where #label is the street's label, hidden until now. The porch's label
    // is touched by neither.
    front->bell.raise();
    EXPECT_TRUE(street->child("label")->isShown());
    EXPECT_TRUE(street->child("porch/label")->isShown());
    EXPECT_FALSE(street->child("porch/front/label")->isShown());
    EXPECT_EQ(own->rival, front);
}

TEST_F(TemplateTest, PlacementIsTheSameInEveryOrder) {
    write("ui/door", R"(<object size="100 50" at="topLeft" x="7"/>)");
    // The parent is 400 by 300. With anchors alone the pivot stays in the middle, so half of the
    // 80 stands above the top edge: 300 - 40 = 260. Offsets run left, bottom, right, top: the
    // width is 400 - 20 - 30 = 350 and the lower edge 300 - 10 - 80 = 210. In the last case the
    // pivot is the upper left corner, 5 above the parent's bottom, so the lower edge is at 5 - 40
    // = -35.
    const std::pair<std::vector<std::string>, Rect> cases[] = {
        {{"at='fill'"}, {0, 0, 400, 300}},
        {{"anchors='fillTop'", "height='80'"}, {0, 220 + 40, 400, 80}},
        {{"at='fillTop'", "height='80'", "offsets='20 0 30 10'"}, {20, 210, 350, 80}},
        {{"at='bottom'", "pivot='0 1'", "size='60 40'", "y='5'"}, {200, -35, 60, 40}},
    };
    // next_permutation goes through all orders only from a sorted start, so the attributes of each
    // case have to stand in alphabetical order. The case is taken by value because its attributes
    // are reordered in place.
    for (auto [attributes, expected] : cases)
        do {
            for (std::string element : {"<object", "<use template='ui/door'"}) {
                for (const std::string &attribute : attributes)
                    element += " " + attribute;
                if (element.starts_with("<use") && element.find("anchors") != std::string::npos)
                    continue; // it would keep the door's pivot
                const Ref<SceneObject> made = build("<object size='400 300' pivot='0 0'>" + element + "/></object>");
                const Transform &child = made->child(0)->transform();
                // localPosition() is where the pivot lies and the rectangle is measured from
                // there, so the sum is the lower left corner. The parent's pivot at 0 0 makes it
                // count from the parent's own corner.
                const glm::vec3 corner = child.localPosition() + glm::vec3(child.rect().x, child.rect().y, 0);
                EXPECT_EQ((Rect{corner.x, corner.y, child.rect().width, child.rect().height}), expected) << element;
            }
        } while (std::ranges::next_permutation(attributes).found);
}

TEST_F(TemplateTest, ContentGoesToItsSlot) {
    write("ui/window", R"(<object name="window">
        <object name="sheet"><object name="paper"/><slot/><object name="title"/></object>
        <object name="foot"><slot name="buttons"/></object>
    </object>)");
    write("ui/question",
          R"(<use template="ui/window"><object name="ask"/><slot/><object name="no" slot="buttons"/></use>)");
    const Ref<SceneObject> made = build(R"(<use template="ui/question">
        <Saloon door="#second"/><object name="first"/><object name="second"/>
    </use>)");
    EXPECT_EQ(complaints, std::vector<std::string>());
    std::string names;
    for (const char *part : {"sheet", "foot"})
        for (const SceneObject *child : made->child(part)->rawChildren())
            names += std::string(child->name()) + " ";
    // What is put into the question goes to the question's slot, which itself sits in the
    // window's, so it lands between ask and title. The object marked for buttons goes to the foot
    // instead.
    EXPECT_EQ(names, "paper ask first second title no ");
    // A component in a use element goes to the root, not to the slot, and can still name an object
    // that went there.
    EXPECT_EQ(made->component<Saloon>()->door, made->child("sheet/second"));
}

TEST_F(TemplateTest, OwnFieldsGoBeforeTheStyleUnlessTheirParameterIsEmpty) {
    std::filesystem::create_directories(folder + "/styles");
    std::ofstream(folder + "/styles/saloons.xml") << R"(<styles>
        <Saloon name="plain" guests="1" rent="2" sign="Plain"/>
        <Saloon name="grand" rent="9" style="plain"/>
    </styles>)";
    const Ref<Saloon> saloon = build(R"(<object>
        <parameters guests=""/><Saloon sign="{{own}}" guests="{guests}" style="grand"/>
    </object>)")
                                   ->component<Saloon>();
    EXPECT_EQ(complaints, std::vector<std::string>());
    // An empty parameter leaves guests unset, so it comes from plain by way of grand. rent is in
    // both styles and the nearer one, grand, wins. Doubled braces stand for plain ones and name no
    // parameter.
    EXPECT_EQ(saloon->guests, 1);
    EXPECT_EQ(saloon->rent, 9);
    EXPECT_EQ(saloon->sign, "{own}");
}

TEST_F(TemplateTest, TemplatesMayNameEachOther) {
    write("hen", R"(<object name="hen"><Saloon next="egg"/></object>)");
    write("egg", R"(<object name="egg"><Saloon next="hen"/></object>)");
    // next refers to the other template without building it; making it together with its owner
    // would go round for ever.
    const Ref<Template> egg = Template::load("hen")->make()->component<Saloon>()->next;
    EXPECT_EQ(egg, Template::load("egg"));
    EXPECT_EQ(egg->make()->component<Saloon>()->next, Template::load("hen"));
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(TemplateTest, WhatIsWrongIsLeftOutAndTheRestIsBuilt) {
    write("broken", R"(<object x="1e39"><Salon/><Saloon guests="many" rent="1e39" open="true"/></object>)");
    const Ref<SceneObject> made = Template::load("broken")->make();
    // One complaint each for x and rent, too large for a float, for the unknown Salon and for the
    // guests that are no number.
    EXPECT_EQ(complaints.size(), 4u);
    EXPECT_EQ(made->transform().anchoredPosition().x, 0);
    EXPECT_EQ(made->component<Saloon>()->guests, 3);
    EXPECT_EQ(made->component<Saloon>()->rent, 1.5f);
    EXPECT_TRUE(made->component<Saloon>()->open);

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
    // The type asked for decides the folder: ui/board exists as a template, but not as a text.
    EXPECT_FALSE(Resources::load<TextAsset>("ui/board").exists());
}
