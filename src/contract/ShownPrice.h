#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// The price that stood on a player's button, and in the same words the payout beside it. A purchase tells both, and the
// server sells on no other terms: the tables may have changed since the page was filled. Older games tell none and take
// what the server has.
class ShownPrice {
public:
    static constexpr std::string_view parameter = "shownPrice";
    static constexpr std::string_view payout = "shownPayout"; // with real money, in the data of its announcement

    // So much of a column of one of the player's rows. Equal ones add up.
    void add(std::string_view rowSet, std::string_view rowKey, std::string_view column, std::int64_t amount);
    std::string text() const; // "currencies/2/amount=75"

private:
    std::map<std::string, std::int64_t> _amounts;
};
