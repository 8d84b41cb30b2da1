/*
 * Checks the search for registered methods and fields by part of their name, and the calls made
 * through what it finds. A small class with similar names, static members and a logged result
 * serves as the target, reached through an empty subclass so that inherited members must be found
 * too. Arguments and field values are given as texts and have to be converted on the way.
 */
#include "core/actions/MemberSearch.h"

#include "engine/object/Register.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Jukebox : public Registered {
    REGISTERED;

public:
    void tapPlay() { played = "anything"; }
    void tapPlayAgain() { played += played; }
    void tapPick(const std::string &song, int times, bool loud) {
        played = song + std::to_string(times) + (loud ? "!" : "");
    }
    static int Price() { return price; }
    static void setPrice(int cents) { price = cents; }
    static void Reset() { price = 5; }

    std::string played;
    // Being static, the price outlasts a single test, so whoever changes it must set it back.
    static inline int price = 5;
};
// tapPlayAgain is registered before tapPlay, so a search that took the first name containing
// "tapPlay" would return the wrong one.
REGISTER(Jukebox, Registered) {
    field("played", &Jukebox::played);
    property("_Price", &Jukebox::Price, &Jukebox::setPrice);
    method("tapPlayAgain", &Jukebox::tapPlayAgain);
    method("tapPlay", &Jukebox::tapPlay);
    method("tapPick", &Jukebox::tapPick);
    method("Reset", &Jukebox::Reset);
}

class GoldenJukebox : public Jukebox {
    REGISTERED;
};
REGISTER(GoldenJukebox, Jukebox) {}

const ClassInfo &kind = ClassInfo::of<GoldenJukebox>();

} // namespace

TEST(MemberSearchTest, FindsTheClosestMember) {
    EXPECT_EQ(Helpers::FindMethod(kind, {"tapPlay"})->name, "tapPlay");
    EXPECT_EQ(Helpers::FindMethod(kind, {"Again"})->name, "tapPlayAgain");
    EXPECT_EQ(Helpers::FindMethod(kind, {"tapplay"}), nullptr);
    // Short type names such as Int32 match only when shortTexts is set. The missing closing
    // bracket shows that part of a signature is enough.
    EXPECT_EQ(Helpers::FindMethod(kind, {"tapPick(String, Int32"}), nullptr);
    EXPECT_EQ(Helpers::FindMethod(kind, {.text = "tapPick(String, Int32", .shortTexts = true})->name, "tapPick");
    // A static method is found only when asked for as one.
    EXPECT_EQ(Helpers::FindMethod(kind, {"Reset"}), nullptr);
    EXPECT_EQ(Helpers::FindMethod(kind, {.text = "Reset", .isStatic = true})->name, "Reset");
    EXPECT_EQ(Helpers::FindField(kind, {"play"})->name, "played");
}

TEST(MemberSearchTest, TextsBecomeWhatAMethodTakes) {
    Jukebox jukebox;
    const Method &pick = *kind.method("tapPick");
    // "3" becomes a number, "TRUE" a bool in spite of its case, and the fourth value is ignored.
    pick.call(&jukebox, std::vector<Value>{"Howdy", "3", "TRUE", "surplus"});
    EXPECT_EQ(jukebox.played, "Howdy3!");
    // One value too few, a fraction for an int and a word for a bool: each throws before the
    // method runs, so played keeps its old text.
    for (const auto &arguments : {std::vector<Value>{"Howdy", "3"}, {"Howdy", "3.5", "true"}, {"Howdy", "3", "loud"}})
        EXPECT_THROW(pick.call(&jukebox, arguments), convert::Failure);
    EXPECT_EQ(jukebox.played, "Howdy3!");
}

TEST(MemberSearchTest, StaticFieldsBelongToTheClass) {
    const Field *const price = Helpers::FindField(kind, {.text = "Price", .isStatic = true});
    ASSERT_TRUE(price);
    Registered nobody;
    // The object passed is no Jukebox, as a static field doesn't use it. The number is beyond the
    // range of int and ends at its maximum.
    EXPECT_TRUE(price->set(nobody, "99999999999", sceneContext()));
    EXPECT_EQ(Jukebox::Price(), std::numeric_limits<int>::max());
    EXPECT_EQ(kind.field("_Price"), nullptr); // no template writes it
    // A static method needs no object; this also puts back the price that the test changed.
    kind.method("Reset")->call(nullptr, {});
    EXPECT_EQ(price->get(nobody).integer(), 5);
}
