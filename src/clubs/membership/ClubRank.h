#pragma once

#include <memory>
#include <string>
#include <string_view>

class Alliance;
class MarrowenRow;
class TypeRow;

// A rank in a club, and what its row of "alliance_ranks" says. A rank without a row grants nothing and is never due for
// anything. The game only offers and asks by these rules; the server checks them again.
class ClubRank {
public:
    explicit ClubRank(int id = 0);
    static ClubRank Of(const MarrowenRow &member);

    int id() const { return _id; }
    std::string name() const;

    // What the player, as a holder, may do. `grants` takes a column such as "edit_news".
    bool grants(std::string_view right) const { return number(right) == 1; }
    bool mayKick(const MarrowenRow &member) const;
    bool mayDemote(const MarrowenRow &member) const;
    bool mayPromote(const MarrowenRow &member) const;
    // Whether the player makes room for the member, by stepping down.
    bool isLostByPromoting(const MarrowenRow &member, const Alliance &club) const;

    // What is due for a member who holds it.
    bool kicksAsIdle(const MarrowenRow &member) const;
    bool demotesAsIdle(const MarrowenRow &member) const;
    bool promotesByTime(const MarrowenRow &member) const;
    // Whether it is short of members while there are some below it.
    bool needsFilling(const Alliance &club) const;

private:
    int number(std::string_view column) const;
    int holdersIn(const Alliance &club) const;

    int _id;
    std::shared_ptr<TypeRow> _row;
};
