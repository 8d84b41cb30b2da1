/*
 * Checks the value type and its two containers: what a value keeps, how it reads when asked for
 * another kind, and when two values are equal. Lists and maps are handles to shared content, so a
 * change through one holder shows in the others until deepCopy() parts them. The last test drives
 * a map and a plain vector through the same changes and compares them at the end.
 */
#include "engine/object/Ref.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

using namespace engine;

namespace {

std::string keysOf(const ValueMap &map) {
    std::string keys;
    for (const auto &[key, value] : map)
        (keys += key) += ' ';
    return keys;
}

} // namespace

TEST(Value, keepsKindAndContent) {
    const std::string longText(1000, 'x');
    EXPECT_EQ(Value(longText).text(), longText);
    // Neighbouring lengths show a character lost or added where short text might be kept
    // differently from long text.
    for (const std::size_t size : {0, 13, 14, 15, 16})
        EXPECT_EQ(Value(std::string(size, 'a')).text(), std::string(size, 'a'));
    EXPECT_EQ(Value(std::size_t(7)).kind(), Value::Kind::Long);
    EXPECT_EQ(Value(-7).integer(), -7);
    EXPECT_EQ(Value(2.5f).number(), 2.5);
    EXPECT_TRUE(Value(static_cast<const char *>(nullptr)).isNone());
    // as() gives a pointer to the content, or null when the type asked for isn't exactly the one
    // stored, as with the int read as a float below.
    EXPECT_EQ(Value::of(std::make_shared<int>(4)).as<std::shared_ptr<int>>()->operator*(), 4);
    EXPECT_EQ(Value::of(4).as<float>(), nullptr);
    int heard = 0;
    const ValueMap actions{{"hear", [&](const Value &value) { heard = int(value.integer()); }}};
    actions["hear"].callback()(9);
    EXPECT_EQ(heard, 9);
}

TEST(Value, readsAsNothingWhenItIsOfAnotherKind) {
    for (const Value &value : {Value(), Value(true), Value("text"), Value(ValueList{1}), Value::of('c')}) {
        EXPECT_EQ(value.integer(), 0);
        EXPECT_TRUE(value.map().empty());
        // A missing key or index gives an empty value, so a chain of lookups needs no checks
        // between its steps.
        EXPECT_TRUE(value["key"][3]["key"].isNone());
        EXPECT_FALSE(value.object().exists());
        // Even a value without a function gives something that can be called and does nothing.
        value.callback()(1);
    }
}

TEST(Value, differsByKind) {
    EXPECT_EQ(Value("a text that is too long to stand inside"), Value("a text that is too long to stand inside"));
    EXPECT_NE(Value(1), Value("1"));
    EXPECT_NE(Value(1), Value(std::int64_t(1)));
    EXPECT_NE(Value(0), Value());
    // Lists are equal when they share their content, not when their elements match, whereas long
    // texts are compared by their characters.
    EXPECT_NE(Value(ValueList{1}), Value(ValueList{1}));
    const Value list = ValueList{1};
    EXPECT_EQ(list, Value(list.list()));
}

TEST(Value, refersToObjectsUntilTheyEnd) {
    struct Thing : Object {};
    auto thing = std::make_unique<Thing>();
    const Value value = Ref<Object>(thing.get());
    const Value same = Ref<Object>(thing.get());
    EXPECT_EQ(value, same);
    EXPECT_EQ(value.object().get(), thing.get());
    // The value doesn't own the object: once the owner lets go, the reference reads as gone
    // instead of dangling.
    thing.reset();
    EXPECT_FALSE(value.object().exists());
}

TEST(ValueList, isSharedByItsHolders) {
    ValueList list{1, "two", 3.0};
    const Value holder = list;
    const Value copy = holder.deepCopy();
    list.set(0, "one");
    list.add(true);
    list.insert(1, nullptr);
    // The list is now "one", none, "two", 3.0, true; taking out index 2 leaves four elements, and
    // index 99 changes nothing.
    list.remove(2);
    list.remove(99);
    EXPECT_EQ(holder.list().size(), 4u);
    EXPECT_EQ(holder[0], "one");
    EXPECT_TRUE(holder[1].isNone());
    EXPECT_TRUE(holder[99].isNone());
    EXPECT_EQ(copy.list().size(), 3u);
    // Assigning gives this handle another list; the holder keeps the old one with its four
    // elements.
    list = ValueList();
    EXPECT_EQ(holder.list().size(), 4u);
}

TEST(ValueMap, keepsTheOrderOfInsertion) {
    // The second "b" replaces the value but keeps the first one's place, so the copy reads b, a, c
    // with b at 4.
    ValueMap map{{"b", 1}, {"a", 2}, {"c", 3}, {"b", 4}};
    const Value holder = map;
    const Value copy = holder.deepCopy();
    map.set("a", 5);
    EXPECT_TRUE(map.remove("b"));
    EXPECT_FALSE(map.remove("b"));
    // A key that was removed and set again goes to the end, unlike "a", which was only
    // overwritten.
    map.set("b", 6);
    EXPECT_EQ(keysOf(holder.map()), "a c b ");
    EXPECT_EQ(holder["a"], 5);
    EXPECT_EQ(keysOf(copy.map()), "b a c ");
    EXPECT_EQ(copy["b"], 4);
    map.clear();
    EXPECT_TRUE(holder.map().empty());
    EXPECT_FALSE(holder.map().has("a"));
}

// Large maps find their keys through an index, which must follow every change.
TEST(ValueMap, findsKeysAmongManyThatComeAndGo) {
    ValueMap map;
    std::vector<std::pair<std::string, int>> expected;
    std::uint32_t random = 1;
    for (int step = 0; step < 6000; ++step) {
        // Unsigned arithmetic wraps, so each run has the same steps. The first gives 1015568748:
        // its key is 3967065 % 500 = 65, and its two top bits are 0, which asks to remove a key
        // that isn't there yet.
        random = random * 1664525 + 1013904223;
        const std::string key = "key" + std::to_string((random >> 8) % 500);
        const auto known =
            std::find_if(expected.begin(), expected.end(), [&](auto &entry) { return entry.first == key; });
        if (random >> 30 == 0) {
            EXPECT_EQ(map.remove(key), known != expected.end());
            if (known != expected.end())
                expected.erase(known);
        } else {
            map.set(key, step);
            known == expected.end() ? void(expected.emplace_back(key, step)) : void(known->second = step);
        }
    }
    // Must stop the test on a difference, or the loop below could run past the end of the expected
    // entries.
    ASSERT_EQ(map.size(), expected.size());
    auto entry = expected.begin();
    for (const auto &[key, value] : map) {
        EXPECT_EQ(key, entry->first);
        EXPECT_EQ(value, entry->second);
        EXPECT_EQ(map[key], entry++->second);
    }
}
