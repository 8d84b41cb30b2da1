/*
 * Blanks "amount" on one's own card, where it would only repeat "amountYou".
 */
#include "social/profile/ChickletPlayerCardStat.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletPlayerCardStat, MonoChicklet) {}

TieInDataSource ChickletPlayerCardStat::process(TieInDataSource line) {
    if (line.getBool("isMe"))
        line.set("amount", "");
    return line;
}
