#include "clubs/leaderboard/ChickletCurrentWeekClubName.h"

#include "clubs/joining/ClubCrest.h"
#include "clubs/joining/ModalAllianceCard.h"
#include "core/values/Formatting.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletCurrentWeekClubName, MonoChicklet) {
    method("tapMe", &ChickletCurrentWeekClubName::tapMe);
    state<StateDefault>("StateDefault");
    state<StateMe>("StateMe");
}

TieInDataSource ChickletCurrentWeekClubName::process(TieInDataSource club) {
    const int rank = club.getInt("rank");
    const auto score = reading::as<std::int64_t>(club.dictionary()["score"]);
    const bool hasMedal = score > 0 && rank >= 1 && rank <= 3;
    club.set("score", Helpers::Grouped(score));
    club.set("crest", crestOfClub(club.getInt("objectid")));
    club.set("place", hasMedal ? "" : Helpers::Grouped(rank));
    club.set("hasMedal", hasMedal);
    club.set("medal", hasMedal ? "tournaments/medal" + std::to_string(rank) : "");
    if (club.getBool("me"))
        toState<StateMe>();
    else
        toState<StateDefault>();
    return club;
}

void ChickletCurrentWeekClubName::tapMe() {
    ModalStack::Current()->push(ModalAllianceCard::Make(lastDataSource()->getString("objectid")));
}
