#include "postgame/prizes/SharedTimePrizes.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/ErrorLog.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/text/CountdownLabel.h"

using namespace engine;

REGISTER(SharedTimePrizes, FreePrize) {
    field("_timeToGo", &SharedTimePrizes::_timeToGo).required();
}

static int interval() {
    return Helpers::settingInt(SettingId::SecondsBetweenPrizes);
}

static int lastCollected() {
    return Game::Me()->personal()->getInt("periodic_time");
}

static double readyAt() {
    return double(lastCollected()) + interval();
}

void SharedTimePrizes::onCreation() {
    FreePrize::onCreation();
    _timeToGo->onEnded.listen(this, [this] { detectState(); });
}

bool SharedTimePrizes::isReady() const {
    return ServerTime::NowAccurate() >= readyAt();
}

void SharedTimePrizes::showCountdown() {
    _timeToGo->setEnd(readyAt());
}

void SharedTimePrizes::collect(ServerRequest::Callback answer) {
    Server::PeriodicTimeCollect(std::move(answer));
}

void SharedTimePrizes::refused() {
    ServerBase::ErrorLog("Collect Issue", 1,
                         {{"freq", interval()}, {"last", lastCollected()}, {"local_id", Game::Me()->id()}}, nullptr);
}
