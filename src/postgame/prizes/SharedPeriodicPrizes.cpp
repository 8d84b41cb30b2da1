#include "postgame/prizes/SharedPeriodicPrizes.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/GameCommands.h"

using namespace engine;

REGISTER(SharedPeriodicPrizes, FreePrize) {
    field("_winsToGo", &SharedPeriodicPrizes::_winsToGo).required();
}

static int winsToGo() {
    return Helpers::settingInt(SettingId::WinsBetweenPrizes) - Game::Me()->personal()->getInt("periodic_wins");
}

bool SharedPeriodicPrizes::isReady() const {
    return winsToGo() <= 0;
}

void SharedPeriodicPrizes::showCountdown() {
    _winsToGo->setKey("Source.IN_WINS", {winsToGo()});
}

void SharedPeriodicPrizes::collect(ServerRequest::Callback answer) {
    Server::PeriodicCollect(std::move(answer));
}
