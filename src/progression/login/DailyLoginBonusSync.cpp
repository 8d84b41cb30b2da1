/*
 * Derives the state of the daily login bonus from the player's personal columns, the server's day
 * and two settings. Nothing is stored here, so each answer reflects the data at the moment of the
 * call. mainQueue() uses bonusReady() to decide whether to open the dialog.
 */
#include "progression/login/DailyLoginBonusSync.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/bars/ScreensByName.h"
#include "ui/modals/MonoModal.h"

static int personal(std::string_view column) {
    return Game::Me()->personal()->getInt(column);
}

REGISTER(DailyLoginBonusSync, engine::Component) {}

bool DailyLoginBonusSync::bonusReady() const {
    return personal("daily_login_day") < ServerTime::getDay();
}

int DailyLoginBonusSync::streak() const {
    return personal("daily_login_streak");
}

int DailyLoginBonusSync::timeToNext() const {
    return bonusReady() ? 0 : ServerTime::TimeToEndOfDay();
}

bool DailyLoginBonusSync::missedYesterday() const {
    // If today is day 20, a last claim on day 19 is in time, while one on day 18 has missed a day.
    return personal("daily_login_day") < ServerTime::getDay() - 1;
}

bool DailyLoginBonusSync::resetOnMiss() const {
    return Helpers::settingInt("daily_login_reset_on_miss") == 1;
}

bool DailyLoginBonusSync::resetOnEnd() const {
    return Helpers::settingInt("daily_login_reset_on_end") == 1;
}

int DailyLoginBonusSync::nextBonus() const {
    const auto gifts = TypeSelect::Select("daily_login_bonus");
    if (!gifts || gifts->count() == 0 || (resetOnMiss() && missedYesterday()))
        return 1;
    // Gift ids are taken to run from 1 without gaps. With 7 as the last id, gift 3 leads to 4,
    // while gift 7 leads to 8, which is past the end: that gives 1 or again 7, depending on the
    // setting.
    const int last = int(gifts->max("id"));
    const int next = personal("daily_login_gift") + 1;
    if (next <= last)
        return next;
    return resetOnEnd() ? 1 : last;
}

void DailyLoginBonusSync::mainQueue(std::function<void()> callback) {
    if (bonusReady()) {
        if (const auto dialog = makeDialog("ModalDailyLoginBonus"))
            return dialog->then(this, std::move(callback));
        // Falls through to the callback below, which hasn't been moved from on this path;
        // otherwise the queue would stop here.
        Helpers::LogError("Cannot invoke Modal Daily Login Bonus");
    }
    if (callback)
        callback();
}
