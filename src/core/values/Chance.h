#pragma once

#include "engine/value/Random.h"

#include <glm/vec3.hpp>
#include <string>
#include <vector>

// What the game leaves to chance.
namespace Helpers {

int Random(int minInclusive, int maxExclusive);
float RandomFloat(float min, float max);
std::int32_t RandomInt32();
std::uint32_t RandomUInt32();
std::uint64_t RandomUInt64();
glm::vec3 RandomEulerRotation(); // in degrees
// Letters and digits; the extended set has punctuation and accented letters too.
std::string RandomString(int length, bool extendedSet = false);

template <class List> void Shuffle(List &list) {
    engine::Random::global().shuffle(list);
}

// Splits a value into random parts for as many flying rewards, none below the minimum as long as the value lasts.
// There are fewer parts when it doesn't.
std::vector<int> distibuteValue(int value, int groups, int softMin);

} // namespace Helpers
