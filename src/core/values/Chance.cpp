/*
 * Draws random numbers, rotations, texts and splits of a value from the one generator that
 * engine::Random::global() gives. The narrower integers are cut down from the 64-bit draw, and
 * distibuteValue builds on Random and Shuffle.
 */
#include "core/values/Chance.h"

#include "engine/value/Unicode.h"

int Helpers::Random(int minInclusive, int maxExclusive) {
    return int(engine::Random::global().whole(minInclusive, maxExclusive));
}

float Helpers::RandomFloat(float min, float max) {
    return float(engine::Random::global().decimal(min, max));
}

std::int32_t Helpers::RandomInt32() {
    // The same 32 bits read as signed, so about half of the results are negative: 0xFFFFFFFF
    // becomes -1.
    return std::int32_t(RandomUInt32());
}

std::uint32_t Helpers::RandomUInt32() {
    return std::uint32_t(RandomUInt64());
}

std::uint64_t Helpers::RandomUInt64() {
    return engine::Random::global().bits();
}

glm::vec3 Helpers::RandomEulerRotation() {
    auto &random = engine::Random::global();
    return {random.decimal(0, 360), random.decimal(0, 360), random.decimal(0, 360)};
}

std::string Helpers::RandomString(int length, bool extendedSet) {
    static constexpr std::string_view usual = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    static const std::string extended =
        std::string(usual) + "!#$%&()*+,-./:;<=>?@[]^_{|}~¡¿§©®±µ¶ÄÖÜßàáâäçèéêëñòóôöùúûü–—“”„…€™";
    // Split into characters first, so that a letter of several bytes is picked whole. The length
    // therefore counts characters, and the text can have more bytes.
    const auto characters = engine::unicode::characters(extendedSet ? extended : usual);
    std::string text;
    for (int i = 0; i < length; ++i)
        text += engine::Random::global().pick(characters);
    return text;
}

std::vector<int> Helpers::distibuteValue(int value, int groups, int softMin) {
    int total = std::max(value, 0);
    std::vector<int> parts;
    // The minimums go out first: 10 in 3 groups with a minimum of 2 gives 2, 2, 2 and leaves 4,
    // while 5 gives 2, 2, 1 and leaves nothing.
    for (int group = 0; softMin > 0 && total > 0 && group < groups; ++group) {
        parts.push_back(std::min(softMin, total));
        total -= parts.back();
    }
    // What is left goes to all groups; the last takes the rest.
    const std::size_t last = std::size_t(std::max(groups, 1)) - 1;
    for (std::size_t group = 0; total > 0 && group <= last; ++group) {
        // The last group takes the whole remainder, which makes the parts add up to the value.
        // With 0 groups or fewer, the first is also the last and gets everything.
        const int share = group == last ? total : Random(0, total);
        if (group == parts.size())
            parts.push_back(0);
        parts[group] += share;
        total -= share;
    }
    // Early shares are drawn from a larger remainder, which would show in the order of the parts.
    Shuffle(parts);
    return parts;
}
