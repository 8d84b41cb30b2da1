#pragma once

#include "tools/sounds/Recipe.h"

namespace sounds {

// A short sound: layers that sound together in a small room. It is made as loud as all the others.
class Effect final : public Recipe {
public:
    void read(const std::string &line) override;
    Track play() override;

private:
    Track _track;
    float _room = 0.15f;
    float _level = 0;
};

} // namespace sounds
