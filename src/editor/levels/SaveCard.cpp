/*
 * Turns a card on the table into the record that a layout stores.
 */
#include "editor/levels/SaveCard.h"

#include "editor/cards/Card.h"

SaveCard::SaveCard(const Card &source)
    : card{{"stack", source.stackId()}, {"x", source.localPosition().x},     {"y", source.localPosition().y},
           {"z", source.zIndex()},      {"rot", source.rotation()},          {"cardNum", source.cardNum()},
           {"suit", source.suitNum()},  {"face_down", int(source.flipped())}} {
    // A missing "chest" or "name" means none; "trap" is written in any case.
    if (source.chest())
        card.set("chest", 1);
    if (!source.cardName().empty())
        card.set("name", source.cardName());
    card.set("trap", source.trapId());
}
