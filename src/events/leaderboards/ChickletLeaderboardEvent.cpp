/*
 * Prepares one line of a ranking for display and remembers whose it is, so that a tap can open the
 * right card. process runs first and sets _id and _club, on which tapMe relies. A line with an
 * "objectid" is a standing and also gets its place, score and prize; one with just a "userid" gets
 * name and picture.
 */
#include "events/leaderboards/ChickletLeaderboardEvent.h"

#include "clubs/joining/ClubCrest.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/leaderboards/Place.h"
#include "events/panels/ModalEvents.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

REGISTER(ChickletLeaderboardEvent, MonoChicklet) {
    field("_mlDisplay", &ChickletLeaderboardEvent::_mlDisplay).required();
    field("_mlArea", &ChickletLeaderboardEvent::_mlArea).required();
    method("tapMe", &ChickletLeaderboardEvent::tapMe);
}

TieInDataSource ChickletLeaderboardEvent::process(TieInDataSource line) {
    _club = line.getString("objectType") == "alliance";
    _id = line.getString(line.hasColumn("objectid") ? "objectid" : "userid");
    if (line.hasColumn("objectid"))
        describePlace(line);

    auto &server = MarrowenAuthorityServer::Singleton();
    // A name in the line wins over the player's or club's own record. A club without a row leaves
    // "user_name" unset.
    if (line.hasColumn("name"))
        line.set("user_name", line.getString("name"));
    else if (!_club)
        line.set("user_name", server.get<User>(_id)->name());
    else if (const auto club = server.get(_id, "alliance")->defaultRow())
        line.set("user_name", club->getString("name"));
    line.set("is_player", !_club);
    line.set("is_club", _club);
    if (_club)
        line.set("crest", crestOfClub(convert::toInt32(_id)));
    else
        line.set("avatar", _id);
    return line;
}

void ChickletLeaderboardEvent::describePlace(TieInDataSource &line) {
    // Rank and score are read as numbers here, before the same columns are overwritten with text
    // below.
    const int rank = line.getInt("rank");
    const auto score = reading::as<std::int64_t>(line.dictionary()["score"]);
    const int medal = Place::medalOf(rank, score);
    line.set("is_gold", int(medal == 1));
    line.set("is_silver", int(medal == 2));
    line.set("is_bronze", int(medal == 3));
    line.set("score", Helpers::Grouped(score));
    constexpr const char *places[] = {"Source.FIRST", "Source.SECOND", "Source.THIRD"};
    // Medal 1 takes places[0]; a rank of 4, or a rank of 2 with no score, is written as a number.
    line.set("rank", medal ? LocalizationLoader::GetLocalized(places[medal - 1]) : Helpers::Grouped(rank));
    // Hidden first, as setPrize shows it again just when it finds a prize.
    _mlArea->setActive(false);
    if (medal)
        setPrize(line.getInt("event_type"), medal);
}

void ChickletLeaderboardEvent::setPrize(int eventType, int cohort) {
    const auto type = TypeSelect::Select("events", eventType);
    const auto prize = TypeSelect::Select("tiered_rewards")
                           ->where("group_id", "=", type ? type->getInt("reward_id") : 0)
                           ->where("cohort_method", "=", "Rank")
                           ->where("cohort_min", "=", cohort)
                           ->first();
    if (!prize)
        return;
    _mlArea->setActive(true);
    _mlDisplay->show(prize->getMML("payout"));
}

void ChickletLeaderboardEvent::tapMe() {
    const std::string kind = _club ? "ModalAllianceCard" : "ModalPlayerCard";
    // Walks through a copy of the list, because closing a modal may change the list of open ones.
    // Cards of the same kind are closed so that they don't pile up.
    for (const auto &modal : std::vector(MonoModal::OpenModals()))
        if (modal && modal->classInfo().name() == kind)
            modal->close();
    // Belongs to nobody rather than to this cell, which may go away with the dialog.
    after(0.1f, nobody, ModalEvents::CloseOpen);
    ModalStack::Show(_club ? makeScreen(kind, {_id}) : makeScreen(kind, {_id, false, false}));
}
