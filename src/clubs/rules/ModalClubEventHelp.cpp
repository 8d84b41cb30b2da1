/*
 * Puts the rules together as one text and fills a grid with the days of "club_collection_points".
 * It works out today and the place of the player's next collection once, and hands both to every
 * day, whose chicklet then decides whether it is meant.
 */
#include "clubs/rules/ModalClubEventHelp.h"

#include "clubs/membership/Alliance.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalClubEventHelp, MonoModal) {
    field("_text", &ModalClubEventHelp::_text).required();
    field("_gridScoreTiles", &ModalClubEventHelp::_gridScoreTiles).required();
}

namespace {

std::string rules() {
    const auto words = [](std::string_view key) { return LocalizationLoader::GetLocalized(key); };
    const auto heading = [&](std::string_view key) { return "<color=#FF0000>" + words(key) + "</color>"; };
    return heading("Source.CLUB_INFO_CARDS") + " \n" + words("Source.CLUB_INFO_DRAWS") + "\n" +
           heading("Source.CLUB_INFO_FRIENDLY_DRAWS") + "\n" + words("Source.CLUB_INFO_CALLING") + "\n" +
           heading("Source.CLUB_INFO_COLLECTION_ITEMS") + "\n" + words("Source.CLUB_INFO_TURN_IN") + "\n" +
           heading("Source.CLUB_INFO_SCORING") + "\n" + words("Source.CLUB_INFO_POINTS") + "\n";
}

// Counts from the end of the event in whole days: with 90000 seconds left, 90000 / 86400 is 1 and
// the day is 7 - 1 = 6. With exactly seven days left it would be 0, so 1 is the least.
int dayOf(const EventSync::Event &week) {
    constexpr int days = 7, secondsOfDay = 86400;
    return std::max(1, days - week.timeLeft() / secondsOfDay);
}

// The place of the player's next collection in today's list of points, whose last entry counts for all further ones.
int indexOfNextClaim(const EventSync::Event &week, const TypeTable &days) {
    const auto club = Game::Me()->alliance();
    const auto member = club ? club->getRowSet("members")->get({Game::Me()->id()}) : nullptr;
    // "cut_off" is in seconds from the start of the event. At 100000 seconds, a day with 86400 is
    // over and one with 172800 comes first.
    const auto coming = days.where("cut_off", ">=", int(ServerTime::Now()) - week.startTime())->sort("id");
    if (!member || coming.empty())
        return 0;
    // With four entries, a "claim_count" of 2 gives index 2, and one of 6 gives 3, the last.
    return std::min(Alliance::eventCounter(*member, "claim_count"),
                    int(coming.front()->getJsonList("points").list().size()) - 1);
}

} // namespace

Ref<ModalClubEventHelp> ModalClubEventHelp::Make() {
    return open<ModalClubEventHelp>("modal/modalClubEventHelp");
}

void ModalClubEventHelp::onMake() {
    _text->setText(rules());
    const auto days = TypeSelect::Select("club_collection_points");
    if (!days)
        return;
    const auto week = EventSync::Current(EventType::ClubCollection);
    // Without a current event today is 0, which dayOf never gives for a running one.
    const int today = week ? dayOf(*week) : 0, nextClaim = week ? indexOfNextClaim(*week, *days) : 0;
    for (const auto &row : days->rows()) {
        TieInDataSource day(row);
        day.set("currentDay", today);
        day.set("currentIndex", nextClaim);
        _gridScoreTiles->addDefaultChicklet(day);
    }
}
