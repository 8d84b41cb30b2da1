/*
 * Prepares a club's row in the week's standings for display and picks the state that marks the
 * player's own club. A tap opens the club's card by its objectid.
 */
#include "clubs/leaderboard/ChickletCurrentWeekClubName.h"

#include "clubs/joining/ClubCrest.h"
#include "clubs/joining/ModalAllianceCard.h"
#include "core/values/Formatting.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "events/leaderboards/Place.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletCurrentWeekClubName, MonoChicklet) {
    method("tapMe", &ChickletCurrentWeekClubName::tapMe);
    state<StateDefault>("StateDefault");
    state<StateMe>("StateMe");
}

TieInDataSource ChickletCurrentWeekClubName::process(TieInDataSource club) {
    // Read as a number first, because the next line replaces it with grouped text and Place::fill
    // still needs the number.
    const auto score = reading::as<std::int64_t>(club.dictionary()["score"]);
    club.set("score", Helpers::Grouped(score));
    club.set("crest", crestOfClub(club.getInt("objectid")));
    Place::fill(club, club.getInt("rank"), score);
    // Both states are set explicitly, so a chicklet that gets another club doesn't keep the mark.
    if (club.getBool("me"))
        toState<StateMe>();
    else
        toState<StateDefault>();
    return club;
}

void ChickletCurrentWeekClubName::tapMe() {
    ModalStack::Show(ModalAllianceCard::Make(lastDataSource()->getString("objectid")));
}
