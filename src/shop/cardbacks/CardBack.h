#pragma once

#include <memory>
#include <string>

class MarrowenMLNode;
class TypeRow;

// A row of "card_backs", and how the player stands with it. A card back is first earned by its achievement, then
// bought, and can then be used at any time.
class CardBack {
public:
    explicit CardBack(std::shared_ptr<TypeRow> type) : _type(std::move(type)) {}

    bool isInUse() const;
    bool isOwned() const { return isMarked("owned"); }
    bool isSeen() const { return isMarked("seen"); } // since it was earned
    bool isEarned() const;
    bool isNew() const { return !isOwned() && !isSeen() && isEarned(); }

    // What its achievement asks. Null and empty when it has none: it can't be earned then, only be given.
    std::shared_ptr<MarrowenMLNode> condition() const;
    std::string requirement() const;

private:
    bool isMarked(const char *column) const;
    std::shared_ptr<TypeRow> achievement() const;

    std::shared_ptr<TypeRow> _type;
};
