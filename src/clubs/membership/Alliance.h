#pragma once

#include "data/rows/MarrowenObject.h"

// A club: the data object of the type "alliance". It holds nothing but its rows, which only the server changes. The
// player's own is `Game::Me()->alliance()`; of any other, the personal row (passcode and news) stays empty.
class Alliance : public MarrowenObject {
public:
    using MarrowenObject::MarrowenObject;

    std::string name() const;
    std::string description() const;
    int joinRules() const { return getInt("join_rules"); } // a `JoinRule`

    std::string passcode() const;
    std::string descriptionPrivate() const; // the news; empty when there is none
    int descriptionPrivateAuthor() const;
    int descriptionPrivateTimestamp() const;

    // Of the player who plays; 0 for an outsider. `ClubRank` tells what it allows.
    int rank() const;
    std::vector<std::shared_ptr<MarrowenRow>> members() const;

    // A member's "draws", "collection_completions" and the like in the club event that runs: 0 when the row counted
    // for another, or none runs.
    static int eventCounter(const MarrowenRow &member, std::string_view column);

private:
    std::shared_ptr<MarrowenRow> personalRow() const; // null when none came
};
