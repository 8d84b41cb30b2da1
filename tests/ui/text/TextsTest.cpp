/*
 * Checks how texts get their words: from the localization tables by key or id, from text objects
 * in JSON, and from what is built in when no table is loaded. The fixture sets the device to
 * German, loadTables() supplies settings, languages and translations, and row() holds the player's
 * own choice of language. Labels are built from markup and read back after the language or the
 * text has changed. The last tests follow a teletype that reveals a label's characters over time.
 */
#include "data/tables/LocalizationLoader.h"
#include "engine/device/Device.h"
#include "tests/ui/binding/BindingTest.h"
#include "ui/text/Localization.h"
#include "ui/text/RichTextExtensions.h"
#include "ui/text/Teletype.h"

using namespace engine;

class TextsTest : public BindingTest {
protected:
    TextsTest() { Device::setLanguage("German"); }

    // Both switches are on unless a test turns them off. French is listed but not active, which
    // makes it a known language that can't be chosen. The key "count" comes twice, so that tests
    // see the later row win.
    void loadTables(int localization = 1, int localizeEnglish = 1) {
        table("settings",
              json::encode(ValueMap{{"1", ValueMap{{"name", "localization"}, {"value", localization}}},
                                    {"2", ValueMap{{"name", "localize_english"}, {"value", localizeEnglish}}},
                                    {"3", ValueMap{{"name", "parse_type_localizations"}, {"value", 1}}},
                                    {"4", ValueMap{{"name", "localize_type_localizations"}, {"value", 1}}}}));
        table("languages", R"({"1": {"id": 1, "code": "en", "active": 1}, "2": {"id": 2, "code": "de", "active": 1},
                               "3": {"id": 3, "code": "fr", "active": 0}})");
        table("localizations", R"({"1": {"key": "count", "translations": "old"},
            "2": {"key": "count", "translations": "{0} selected {{!}}"},
            "3": {"key": "Source.CLOSE", "translations": {"en": "Shut", "de": "Zu"}}})");
    }
    // Prepares a reply that sets the user's language, as the server would after accepting a
    // change. It has to be in place before the request is made.
    void serverSetsLanguage(const std::string &code) {
        answer(R"({"code": 1, "ins": [{"0": "update", "data": {"lang": ")" + code + R"("},
            "meta": {"object": "user", "object_id": "7", "row_set": "users", "key": ""}}]})");
    }
    static Ref<Text> text(const std::string &attributes, const std::string &more = "") {
        return build("<object><Text " + attributes + "/>" + more + "</object>")->component<Text>();
    }
};

TEST_F(TextsTest, FormatsTextsByKey) {
    EXPECT_EQ(LocalizationLoader::GetLocalized("Source.OKAY"), "");
    loadTables();
    EXPECT_EQ(LocalizationLoader::GetLocalized("count", {3}), "3 selected {!}");
    // Row 1 says "old", but an id leads to its key, and the key to the later row.
    EXPECT_EQ(LocalizationLoader::GetLocalized(1, {3}), "3 selected {!}");
    // Without values the text isn't formatted at all: the placeholder and the doubled braces stay.
    // With values, doubled braces become single ones.
    EXPECT_EQ(LocalizationLoader::GetLocalized("count"), "{0} selected {{!}}");
    EXPECT_EQ(LocalizationLoader::GetLocalized("absent") + LocalizationLoader::GetLocalized(99), "");
    EXPECT_EQ(Localization::Localize(Localization::SELECTED_COUNT, {2}), "2 selected");
}

TEST_F(TextsTest, ValuesAreNeverMarkupUnlessTheCallerSaysSo) {
    const auto label = text("");
    // Takes a value the whole way from placeholder to label, and gives the words that are left
    // once markup has been read.
    const auto shownFor = [&](const Value &value) {
        RichTextExtensions::SetTextProperties(label, Localization::Localize("{0}", {value}));
        return label->inWords();
    };
    EXPECT_EQ(shownFor("<b>Bob"), "<b>Bob");
    // Without protection this value would be read as a text object and shown as "Sheriff". Only
    // the end is compared, which leaves open what stands before it.
    EXPECT_TRUE(shownFor(R"( {"en": "Sheriff"})").ends_with(R"({"en": "Sheriff"})"));
    EXPECT_EQ(shownFor(ValueList{"<b>Bob"}), R"(["<b>Bob"])");
    EXPECT_EQ(shownFor(LocalizationLoader::AsMarkup("<b>Bob")), "Bob");
}

TEST_F(TextsTest, ANameInAnyScriptLeavesTheSentenceInOrder) {
    const auto sentence = [](const char *name) { return Localization::Localize("{0} ({1})", {name, 3}); };
    EXPECT_EQ(sentence("Bo"), "Bo (3)");
    EXPECT_EQ(sentence("Ève 🤠 李"), "Ève 🤠 李 (3)");
    // U+2068 and U+2069 isolate the name. Without them a name in a right-to-left script would draw
    // the bracketed number into its own direction. Names without such letters stay unmarked.
    EXPECT_EQ(sentence("דוד"), "\u2068דוד\u2069 (3)");
    EXPECT_EQ(sentence("Sheriff علي"), "\u2068Sheriff علي\u2069 (3)");
}

TEST_F(TextsTest, ChoosesTheLanguageAtTheStart) {
    const struct {
        const char *language;
        int dev, localization, localizeEnglish;
        const char *sent;
    } cases[] = {{"de", 0, 1, 1, ""}, {"fr", 0, 1, 1, "de"}, {"fr", 1, 1, 1, ""},
                 {"xx", 0, 0, 1, ""}, {"en", 0, 1, 0, ""},   {"", 0, 1, 1, "de"}};
    for (const auto &each : cases) {
        loadTables(each.localization, each.localizeEnglish);
        row()->set("lang", each.language);
        row()->set("dev", each.dev);
        // Left in place, the request of an earlier case would be taken for this one's.
        posts.clear();
        // Even a reply with a code of -1 must let the loader complete, and just once.
        answers = {{200, R"({"code": -1})"}};
        int completions = 0;
        LocalizationLoader{[&] { ++completions; }};
        play(1);
        EXPECT_EQ(posts.empty() ? "" : posts[0].field("lang"), each.sent) << each.language;
        EXPECT_EQ(completions, 1);
    }
    // French is inactive and Klingon isn't in the table; both give 1, the id of English.
    for (const char *unusable : {"French", "Klingon"}) {
        Device::setLanguage(unusable);
        EXPECT_EQ(LocalizationLoader::AutoDetectLanguage(), 1);
    }
}

TEST_F(TextsTest, KeyedTextsHaveWordsWithoutTablesAndFollowTheLanguage) {
    const auto keyed = text(R"(text="@CLOSE")"), overwritten = text(R"(text="@CLOSE")");
    EXPECT_EQ(keyed->text(), "Schließen"); // like the device
    overwritten->setText("@CLOSE");
    // Text set by code is shown literally, even if it looks like a key, and a copy must not turn
    // it back into one.
    EXPECT_EQ(SceneObject::copy(&overwritten->object())->component<Text>()->text(), "@CLOSE");

    loadTables();
    row()->set("lang", "en");
    const auto bundled = text(R"(text="Own")", R"(<LocalizationTemplate typeKey="Source.CLOSE"/>)");
    const auto unknown = text(R"(text="Own")", R"(<LocalizationTemplate typeKey="absent"/>)");
    EXPECT_EQ(bundled->text(), "Shut");
    // An inactive label has to follow the change of language too.
    keyed->object().setActive(false);
    std::string order;
    LocalizationLoader::OnLanguageChanged().listen(nobody, [&](int id) { order += std::to_string(id); });
    LocalizationLoader::ChangeLanguage(3, [&] { order += "refused "; });
    serverSetsLanguage("de");
    LocalizationLoader::ChangeLanguage(2, [&] { order += "done "; });
    play(1);
    // The caller's completion comes before the listeners are told. The refused change reaches no
    // listener, and the single command below shows that it wasn't sent either.
    EXPECT_EQ(order, "refused done 2");
    EXPECT_EQ(commands(), "LangSet");
    EXPECT_EQ(keyed->text() + bundled->text() + unknown->text() + overwritten->text(), "ZuZuOwn@CLOSE");
    // The built-in English words are neither the table's "Shut" nor the German ones.
    EXPECT_EQ(Localization::CLOSE.text(), "Close");
}

TEST_F(TextsTest, AMissingKeyIsToldOnce) {
    EXPECT_EQ(text(R"(text="@NOWHERE")")->text(), "@NOWHERE");
    text(R"(text="@NOWHERE")");
    EXPECT_EQ(complaints.size(), 1u);
}

TEST_F(TextsTest, ChoosesTheMemberOfATextObject) {
    loadTables();
    row()->set("lang", "de");
    const auto label = text("");
    // The plain code comes before "m_de", and that before English. If neither language is there,
    // the first member that is a text serves, so the number under "style" is passed over. What
    // isn't an object is shown as it stands, be it a valid number or broken JSON.
    for (const auto &[raw, expected] :
         std::vector<std::pair<const char *, const char *>>{{R"({"en": "a", "m_de": "b", "de": "c"})", "c"},
                                                            {R"({"en": "a", "m_de": "b"})", "b"},
                                                            {R"({"es": "s", "en": "a"})", "a"},
                                                            {R"({"style": 3, "es": "s"})", "s"},
                                                            {"{}", ""},
                                                            {"12", "12"},
                                                            {"{broken", "{broken"},
                                                            {"", ""}}) {
        RichTextExtensions::SetTextProperties(label, raw);
        EXPECT_EQ(label->text(), expected) << raw;
    }
}

TEST_F(TextsTest, AppliesWhatItCanReadOfAStyle) {
    const auto label = text(R"(font="display" align="right" autoSize="true" margins="1 1 1 1")");
    const auto font = label->font();
    // Values that can't be read leave the label as it was: an unknown font, "left" in lower case
    // and margins with two numbers. A size given as text is read, while 1 for "auto_size" doesn't
    // count as true.
    RichTextExtensions::SetTextProperties(label, R"({"en": "a", "style": {"font_asset": "nowhere", "font_size": "30",
        "auto_size": 1, "alignment": "left", "margins": "2,3", "wrapping": "no"}})");
    EXPECT_EQ(label->font(), font);
    EXPECT_EQ(label->size(), 30);
    EXPECT_FALSE(label->autoSize() || label->wrap());
    EXPECT_EQ(label->alignment(), TextAlignment::Right);
    EXPECT_EQ(label->margins(), glm::vec4(1));
    EXPECT_EQ(label->overflow(), TextOverflow::Ellipsis);

    RichTextExtensions::SetTextProperties(label, R"({"en": "a", "style": {"auto_size": true, "alignment": "Top",
        "overflow": "Truncate", "margins": "1, 2,3,4"}})");
    EXPECT_TRUE(label->autoSize());
    EXPECT_EQ(label->alignment(), TextAlignment::Top);
    EXPECT_EQ(label->margins(), glm::vec4(1, 2, 3, 4));
    EXPECT_EQ(label->overflow(), TextOverflow::Truncate);
}

TEST_F(TextsTest, ATeletypeTypesAtItsSpeedAndCallsBackOnce) {
    const auto label = text("", R"(<Teletype regularPlayDelay="0.5"/>)");
    const auto teletype = label->object().component<Teletype>();
    int replaced = 0, done = 0;
    teletype->play("first", [&] { ++replaced; });
    play(0.4);
    // The letters and the emoji make 100 characters, as the tags aren't typed. Replacing the first
    // text during its delay drops that text's callback for good.
    teletype->play("<b>" + std::string(99, 'a') + "🤠</b>", [&] { ++done; });
    // While the delay still runs there is nothing to end, so the text is typed as usual.
    teletype->endNow();
    play(0.4);
    EXPECT_EQ(label->shownCharacters(), 0u);
    play(1.1);
    // After 1.5 s, less the delay of 0.5 s, one second of typing has shown about 50. Another 1.1 s
    // is enough for the rest.
    EXPECT_NEAR(double(label->shownCharacters()), 50, 2);
    play(1.1);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(teletype->isTyping());

    teletype->play(std::string(100, 'a'), [&] { ++replaced; });
    play(1);
    teletype->endNow();
    EXPECT_EQ(label->shownCharacters(), Text::allCharacters);
    play(3);
    // endNow() shows the whole text but doesn't call back, so "done" from the earlier text remains
    // the sole call.
    EXPECT_EQ(replaced + done, 1);
}

TEST_F(TextsTest, ATeletypeCanTypeItsAuthoredText) {
    const auto label = text(R"(text="@CLOSE")", R"(<Teletype autoPlay="true" autoPlayDelay="1"/>)");
    play(0.9);
    EXPECT_EQ(label->shownCharacters(), 0u);
    // Typing begins after 1 s. At about 50 characters a second, the 0.4 s left suffice for the
    // nine of "Schließen".
    play(0.5);
    EXPECT_EQ(label->shownCharacters(), Text::allCharacters);
    EXPECT_EQ(label->text(), "Schließen");
}
