/*
 * Checks how objects and assets are made from templates, existing objects and downloaded bundles,
 * how overrides change templates, and how objects are found by path. The fixture writes a few
 * templates to a test folder. Shared assets have to stay untouched by what is done to copies, and
 * a source that can't be found gives null. Overrides apply to what is created after them and last
 * until the next set replaces them.
 */
#include "core/creation/Creation.h"
#include "core/actions/ObjectSearch.h"
#include "core/creation/TemplateOverrides.h"
#include "core/states/MonoStateMachine.h"
#include "engine/base/Log.h"
#include "engine/draw/Material.h"
#include "engine/text/Text.h"
#include "engine/value/Json.h"
#include "tests/support/AssetTest.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

namespace {

class CreationTest : public AssetTest {
protected:
    CreationTest() {
        // The file is called "Sign" while the tests ask for "sign": template paths are matched
        // without regard to case.
        put("templates/shared/Sign.xml",
            R"(<object name="sign"><object name="board"><Image fillAmount="1"/></object></object>)");
        put("templates/[odd.xml", R"(<object name="odd"/>)");
    }
    // Turns a null result into "none", so found and missing sources can be compared alike.
    static std::string name(const Value &source) {
        const auto made = Helpers::create(source);
        return made ? std::string(made->name()) : "none";
    }
};

TEST_F(CreationTest, UnderstandsEverySource) {
    EXPECT_EQ(name("shared/sign"), "sign");
    EXPECT_EQ(name(json::decode(R"({"path": "shared/sign"})")), "sign");
    EXPECT_EQ(name("[odd"), "odd") << "begins like a list, but isn't one";
    // An existing object is cloned and its name says so, whereas an object made from a template
    // keeps the template's name.
    EXPECT_EQ(name(Ref<Object>(SceneObject::make("board"))), "board(Clone)");
    for (const Value &nothing : {Value(), Value(""), Value("shared/nothing"), Value(7)})
        EXPECT_EQ(name(nothing), "none");
    EXPECT_FALSE(Helpers::create<Sprite>("shared/nothing"));

    // Loading gives the shared asset itself, so two spellings of the path lead to the same object.
    EXPECT_EQ(Helpers::ResourceLoad<SceneObject>("shared/sign"), Helpers::resourceLoad("Shared/Sign"));
    EXPECT_FALSE(Helpers::resourceLoad("shared/nothing"));
    // The odd template lies outside the folder "shared" and is not counted.
    EXPECT_EQ(Helpers::ResourceLoadAll<Template>("shared").size(), 1u);

    const auto parent = SceneObject::make("parent");
    const auto placed = Helpers::create("shared/sign", glm::vec3(30, 40, 0), parent);
    EXPECT_EQ(placed->parent(), parent);
    EXPECT_EQ(placed->transform().worldPosition(), glm::vec3(30, 40, 0));
    // For an existing object the position given is ignored: the copy stays at the source's 30, 40
    // instead of going to 500, 500.
    const auto copy = Helpers::create(Ref<Object>(placed), glm::vec3(500, 500, 0), parent);
    EXPECT_EQ(copy->transform().worldPosition(), glm::vec3(30, 40, 0));
}

TEST_F(CreationTest, NamesAMissingTemplate) {
    // The listener holds its own share of the text, so the text stays valid even if the listener
    // is called after the test has ended.
    const auto heard = std::make_shared<std::string>();
    log::listen([heard](const std::string &text, const std::string &, LogLevel) { *heard += text; });
    Helpers::create("shared/nothing");
    EXPECT_EQ(*heard, "There is no template \"shared/nothing\"");
}

TEST_F(CreationTest, IsCreatedAtOnceUnderAHiddenParent) {
    put("templates/lamp.xml",
        R"(<object name="lamp"><MonoStateMachine _stateObjects="#lit"/><object name="lit"/></object>)");
    const auto parent = SceneObject::make("parent");
    parent->setActive(false);
    const auto lamp = Helpers::create("lamp", {}, parent);
    EXPECT_EQ(lamp->parent(), parent);
    // The state is set while the parent is hidden. Showing the parent afterwards starts the
    // machine for the first time, and that must not undo the state.
    lamp->component<MonoStateMachine>()->toStateEditor("lit");
    parent->setActive(true);
    EXPECT_TRUE(lamp->child("lit")->isActive());
}

TEST_F(CreationTest, AnAuthoredAssetIsCopied) {
    put("fonts/faded.json", R"({"grey": 0.5})");
    const auto mine = Helpers::Create<Material>("faded");
    EXPECT_EQ(mine->grey, 0.5f);
    // Changes only the copy; the next load must still see the 0.5 from the file.
    mine->grey = 1;
    EXPECT_EQ(Helpers::ResourceLoad<Material>("faded")->grey, 0.5f);
}

TEST_F(CreationTest, ASpriteIsCopiedUntilItIsReleased) {
    const Ref<Texture> texture = Texture::make({4, 4, 4, {}});
    const Ref<Sprite> shared = Sprite::make(texture, "sign");
    shared->border = glm::vec4(1);
    // The copy shares the texture but has a border of its own, so changing that border leaves the
    // shared sprite alone.
    const auto mine = Helpers::ownCopy(shared).as<Sprite>();
    EXPECT_EQ(mine->texture, texture);
    mine->border.x += 1;
    EXPECT_EQ(mine->border, glm::vec4(2, 1, 1, 1));
    EXPECT_EQ(shared->border, glm::vec4(1));
    // Release destroys a copy made by ownCopy and leaves a shared sprite alone, which is why the
    // test has to destroy the shared one itself.
    Helpers::Release(mine);
    Helpers::Release(shared);
    EXPECT_FALSE(mine);
    ASSERT_TRUE(shared);
    shared->destroy();
    texture->destroy();
}

TEST_F(CreationTest, WhatMustBeDownloadedAppearsLater) {
    const std::string source = R"(["hats","hat"])";
    table("asset_bundles",
          R"({"1": {"name": "hats", "version": 1, "req_ml": "[]", "dependencies": "[]", "hash": "none of the kind"}})");
    const auto parent = SceneObject::make("parent");
    // The bundle's files are not there yet, so nothing is returned, and nothing turns up under the
    // parent later either.
    EXPECT_FALSE(Helpers::create(source, {}, parent));
    play(1);
    EXPECT_EQ(parent->childCount(), 0u);

    put("bundles/hats/1/Editor/hats/hat.xml", R"(<object name="hat"/>)");
    // Asks again until the download has come through. The attempts before that return null and
    // leave no object behind, so the first child is the hat.
    playUntil([&] { return Helpers::create(source, {}, parent).exists(); });
    EXPECT_EQ(parent->child(0)->name(), "hat(Clone)");
}

TEST_F(CreationTest, OverridesHoldUntilTheNextOnes) {
    const auto fill = [] { return Helpers::create("shared/sign")->child("board")->component<Image>()->fillAmount(); };
    // Objects, components, fields and templates that don't exist are passed over, and the rest
    // still applies: the board gets 0.5. The key's case doesn't matter.
    Helpers::SetTemplateOverrides(json::decode(R"({"_version": 1, "no/such": {}, "Shared/Sign": {
        "board": {"Image": {"fillAmount": 0.5, "_unknown": 3}, "Nothing": {}}, "nobody": {}}})"));
    EXPECT_EQ(fill(), 0.5f);
    EXPECT_EQ(name("shared/sign"), "sign");
    // The new set doesn't mention the board, so its fill returns to the template's 1; sets are not
    // added up.
    Helpers::SetTemplateOverrides(json::decode(R"({"_version": 2, "shared/sign": {}})"));
    EXPECT_EQ(fill(), 1);
}

TEST_F(CreationTest, OverridesReachDialogs) {
    put("templates/modal/modalMessage.xml", R"(<object name="modalMessage">
        <ModalMessage _image="#icon" _display="#rewards"/><TieInDispatcher/>
        <object name="body"><Text/><TieInReceiver/></object>
        <object name="icon"/><object name="rewards"><MLDisplay/></object>
        </object>)");
    // Changes only the size, so the text given to Make must still reach the same component.
    Helpers::SetTemplateOverrides(json::decode(R"({"modal/modalMessage": {"body": {"Text": {"size": 60}}}})"));
    const auto body = ModalMessage::Make("Howdy")->object().child("body")->component<Text>();
    EXPECT_EQ(body->text(), "Howdy");
    EXPECT_EQ(body->size(), 60);
}

TEST_F(CreationTest, FindsObjectsByPath) {
    // Builds three objects named "sign" under the lobby, holding north, south and west in that
    // order, each with a board inside. The shared name forces a search to look beyond the first
    // match.
    const auto root = SceneObject::make("lobby");
    for (const char *place : {"north", "south", "west"})
        SceneObject::make("board", SceneObject::make(place, SceneObject::make("sign", root)));
    const auto second = root->child(1);
    const auto board = second->child("south/board");
    // A number is a child's index counted from 0, so 1 is the second sign, the one with south.
    EXPECT_EQ(Helpers::findByPath("@lobby/1/south/board"), board);
    // Only the second sign has south, so the search must not give up after the first sign.
    EXPECT_EQ(Helpers::findByPath("?/sign/south/board"), board);
    EXPECT_EQ(Helpers::findByPath("lobby/sign/south/board"), board);
    // The names in a list are tried in turn: there is no "nobody", so "south" is found.
    EXPECT_EQ(Helpers::FindByName(R"(["nobody","south"])"), second->child(0));
    EXPECT_EQ(Helpers::FindByName("west"), root->child(2)->child(0));
    // Unfinished paths, indices out of range and unknown names give null.
    for (const char *nothing : {"", "@", "@lobby/9", "@lobby/-1", "?/", "?/sign/east", "[", "[]"})
        EXPECT_FALSE(Helpers::findByPath(nothing)) << nothing;
}

} // namespace
