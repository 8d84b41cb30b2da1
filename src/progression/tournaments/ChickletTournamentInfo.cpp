#include "progression/tournaments/ChickletTournamentInfo.h"

#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/value/Convert.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletTournamentInfo, MonoChicklet) {
    field("accentImage", &ChickletTournamentInfo::accentImage).required();
    method("tapMe", &ChickletTournamentInfo::tapMe);
}

TieInDataSource ChickletTournamentInfo::process(TieInDataSource leader) {
    const auto who = MarrowenAuthorityServer::Singleton().get<User>(leader.getString("objectid"));
    leader.set("name", who->name());
    leader.set("level", who->level());
    leader.set("score", Helpers::Grouped(convert::toInt64(leader.dictionary()["score"])));
    leader.set("avatar", who->id());

    const int rank = leader.getInt("rank");
    const bool hasMedal = rank >= 1 && rank <= 3;
    leader.set("place", hasMedal ? "" : Helpers::Grouped(rank));
    leader.set("hasMedal", hasMedal);
    leader.set("medal", hasMedal ? "tournaments/medal" + std::to_string(rank) : "");
    if (who == Game::Me())
        find<Image>("face")->setSprite(accentImage);
    return leader;
}

void ChickletTournamentInfo::tapMe() {
    ModalStack::Current()->push(makeScreen("ModalPlayerCard", {lastDataSource()->getString("objectid"), false, false}));
}
