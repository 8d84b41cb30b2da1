#pragma once

#include <string>

// The picture of a club's crest. Clubs don't choose one: it follows from the id.
inline std::string crestOfClub(int clubId) {
    constexpr unsigned crests = 6;
    return "clubs/crests/crest" + std::to_string(unsigned(clubId) % crests + 1);
}
