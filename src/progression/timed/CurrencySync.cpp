/*
 * Runs a loop between a timer and a server command. A tick works out the soonest refill over all
 * currencies; when one is due it sends the sync, otherwise it sets a timer and looks again later.
 * The answer to a sync starts the next tick, so the loop carries on from either side.
 */
#include "progression/timed/CurrencySync.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/TickingTimer.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "server/commands/catalogue/ShopCommands.h"

using namespace engine;

namespace {

constexpr int longestWait = 60;
constexpr int shortestPause = 10;

// Empty when the currency doesn't refill or is already full. With a last sync at 1000 and a
// frequency of 300, it gives 200 at 1100, and 0 at 1300 or at any time after.
std::optional<int> timeToStep(const MarrowenRow &purse) {
    const int frequency = purse.getInt("sync_frequency");
    if (frequency <= 0 || purse.getInt("amount") >= purse.getInt("sync_max"))
        return {};
    return std::max(0, purse.getInt("sync_last") - ServerTime::get() + frequency);
}

} // namespace

REGISTER(CurrencySync, Component) {}

void CurrencySync::destroyed() {
    // The timer's callback holds a bare pointer to this component.
    if (_timer)
        _timer->dispose();
}

int CurrencySync::timeToNext() const {
    int soonest = -1;
    for (const auto &purse : *(*Game::Me())["currencies"])
        if (const auto time = timeToStep(*purse); time && (soonest == -1 || *time < soonest))
            soonest = *time;
    return soonest;
}

int CurrencySync::timeToNext(int currencyId) const {
    const auto purse = (*Game::Me())["currencies"]->get({currencyId});
    return purse ? timeToStep(*purse).value_or(0) : 0;
}

void CurrencySync::tick() {
    const int due = timeToNext();
    if (due == 0)
        return sendSync();
    // The former timer goes before a new one is made, so that ticks from several callers don't
    // leave several timers running.
    if (_timer)
        _timer->dispose();
    const int wait = due == -1 ? longestWait : std::min(due, longestWait);
    const auto lookAgain = [this] { tick(); };
    _timer = TickingTimer::Make(this, float(wait), lookAgain, 1);
}

void CurrencySync::sendSync() {
    // The flag is set before any pause, so a tick that comes during the pause or before the answer
    // sends nothing more.
    if (std::exchange(_syncing, true))
        return;
    const auto send = [this] {
        _lastSync = ServerTime::get();
        ServerBase::CurrencySync({this, [this](const ServerRequest::Ref &) { afterSync(); }});
    };
    // After a sync at 1000, a call at 1004 waits the full ten seconds and sends at 1014; a call at
    // 1010 sends at once. This also slows the loop down when an answer leaves a step still due.
    if (ServerTime::get() - shortestPause < _lastSync)
        after(shortestPause, this, send);
    else
        send();
}

void CurrencySync::afterSync() {
    _syncing = false;
    tick();
}
