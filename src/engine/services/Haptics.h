#pragma once

#include <vector>

namespace engine {

enum class HapticType { Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact };

// The little shakes of a phone.
class Haptics {
public:
    virtual ~Haptics() = default;
    virtual void play(HapticType type) { played.push_back(type); }

    std::vector<HapticType> played; // what the stand-in was asked
};

} // namespace engine
