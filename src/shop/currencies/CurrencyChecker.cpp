/*
 * Asks a player who is low on gems or coins, before play starts from the lobby, whether to buy
 * more. The lobby's hook waits in `_hook` while the dialogs are open. `resume` releases it when no
 * question is due, on a refusal, when the shop closes, or when no shop could be made. A new way
 * out needs that call too, or play stays held up.
 */
#include "shop/currencies/CurrencyChecker.h"

#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "server/commands/catalogue/GameCommands.h"
#include "shop/currencies/ModalQuickBuy.h"
#include "shop/items/Shelves.h"
#include "social/lobby/ModalLobby.h"
#include "ui/dialogs/ModalConfirm.h"

using namespace engine;

REGISTER(CurrencyChecker, Component) {}

static bool runsLow(int currency, std::string_view setting) {
    // An amount equal to the setting already counts as low.
    return (*Game::Me())["currencies"]->getOrCreate({currency})->getInt("amount") <= Helpers::settingInt(setting);
}

void CurrencyChecker::started() {
    if (const auto lobby = Scene::first<ModalLobby>())
        lobby->hookBeforePlay.add(this, [this](const Hook::Ref &hook) { hookBeforePlay(hook); });
}

void CurrencyChecker::hookBeforePlay(const Hook::Ref &hook) {
    _hook = hook;
    const int sinceLastSeen = ServerTime::get() - Game::Me()->personal()->getInt("last_low_currency_seen");
    const bool isDue = sinceLastSeen >= Helpers::settingInt("low_currency_cooldown");
    // Gems go first, and only one question is asked even if both run low.
    if (isDue && runsLow(Currency::Gems, "low_star_count"))
        ask("Source.LOW_ON_GEMS", &CurrencyChecker::doStars);
    else if (isDue && runsLow(Currency::Coins, "low_coin_count"))
        ask("Source.LOW_ON_COINS", &CurrencyChecker::doCoins);
    else
        resume();
}

void CurrencyChecker::ask(const char *questionKey, void (CurrencyChecker::*yes)()) {
    Server::GameLowCurrencyPopup(nullptr);
    // Turns a step into a callback for the dialog. The component may be gone when the answer
    // comes, so the reference is tested then and not now.
    const auto answer = [self = Ref(this)](void (CurrencyChecker::*step)()) {
        return [self, step] {
            if (self)
                (*self.*step)();
        };
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized(questionKey), nullptr, answer(yes),
                       answer(&CurrencyChecker::resume));
}

void CurrencyChecker::doStars() {
    offer(ShopCategory::Gems, "quick_buy_premium");
}

void CurrencyChecker::doCoins() {
    offer(ShopCategory::Coins, "quick_buy_coins");
}

void CurrencyChecker::offer(int category, std::string_view target) {
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "currency_checker", target);
    if (const auto shop = ModalQuickBuy::Make(category))
        listen(shop->onClose, [this] { resume(); });
    else
        resume();
}

void CurrencyChecker::resume() {
    // `_hook` is emptied before the lobby goes on, so nothing that follows meets the old hook.
    // Call this once for each hook: a second call would go through a null pointer.
    std::exchange(_hook, nullptr)->resume();
}
