/*
 * Gives an item its "image" from "sprite", and its "amount" as a text such as "x3".
 */
#include "clubs/rules/ChickletClubExpired.h"

#include "data/rows/MarrowenRow.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletClubExpired, MonoChicklet) {}

TieInDataSource ChickletClubExpired::process(TieInDataSource item) {
    item.set("image", item.getString("sprite"));
    item.set("amount", "x" + item.marrowenRow()->getString("amount"));
    return item;
}
