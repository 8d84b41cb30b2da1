/*
 * Opens a dialog for the first waiting row of a payout group, shows that group's rewards as
 * numbered days, and claims with a tap. `Make` finds the row and passes it to `show`, which fills
 * the tray and follows the row's updates. `tapClaim` listens for the answer before it sends; a
 * success goes to `flyOut`, which plays the flight of today's reward and then closes.
 */
#include "progression/login/ModalLoginRewards.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "postgame/payouts/PayoutHold.h"
#include "progression/login/LoginRewardGroups.h"
#include "ui/dialogs/Asking.h"
#include "ui/input/ModalBlocker.h"
#include "ui/lists/MonoTray.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(ModalLoginRewards, MonoModal) {
    field("_days", &ModalLoginRewards::_days).required();
    method("Make", &ModalLoginRewards::Make);
    method("tapClaim", &ModalLoginRewards::tapClaim);
}

// A negative "next_reward_id" means that nothing is left to wait for. The moment itself counts:
// with a claim time of 1000 the row waits from server time 1000, not at 999.
static bool isWaiting(const MarrowenRow &group) {
    return group.getInt("next_reward_id") >= 0 && group.getInt("next_claim_time") <= ServerTime::get();
}

// The player's row knows only its "type_id", so the payout group is looked up in the type table.
// Rows whose type isn't found are skipped, and the first match wins.
static std::shared_ptr<MarrowenRow> findWaiting(int payoutGroup) {
    for (const auto &row : *(*Game::Me())["login_reward_groups_2"]) {
        const auto group = TypeSelect::Select("login_reward_groups", row->getInt("type_id"));
        if (group && group->getInt("payout_group") == payoutGroup && isWaiting(*row))
            return row;
    }
    return nullptr;
}

Ref<MonoModal> ModalLoginRewards::Make(Value reward, Value /*goOn*/, Value, Value) {
    const auto type = reward.as<std::shared_ptr<TypeRow>>();
    const int payoutGroup = type ? (*type)->getInt("group_id") : 0;
    const auto group = findWaiting(payoutGroup);
    const auto dialog = group ? open<ModalLoginRewards>("modal/modalLoginRewards") : nullptr;
    if (dialog)
        dialog->show(group, payoutGroup);
    return dialog;
}

void ModalLoginRewards::show(const std::shared_ptr<MarrowenRow> &group, int payoutGroup) {
    LoginRewardGroups::SetModalOpen(true);
    _group = group;
    // Claimed on another device, or just before the scene was loaded anew.
    listen(group->onUpdate, [this](const auto &) {
        // After a claim the row moves on too. The paused dialog ignores that, or the update would
        // cut the flight of `flyOut` short.
        if (!isPaused() && !isWaiting(*_group))
            close();
    });
    const int next = group->getInt("next_reward_id");
    int day = 0;
    bool isClaimed = true;
    for (const auto &reward : TypeSelect::Select("login_rewards")->where("group_id", "=", payoutGroup)->rows()) {
        const bool isToday = reward->id() == next;
        // Drops to false at today's reward and stays so. With the third of five next, days 1 and 2
        // are claimed, 3 is today, 4 and 5 are neither. If no reward has the id `next`, all count
        // as claimed.
        isClaimed &= !isToday;
        TieInDataSource data = reward;
        data.set("day", LocalizationLoader::GetLocalized("Source.LOGIN_REWARDS_DAY", {++day}));
        data.set("isToday", isToday);
        data.set("isClaimed", isClaimed);
        const auto cell = _days->addDefaultChicklet(data);
        if (isToday && cell)
            _today = cell->componentBelow<MLDisplay>();
    }
}

void ModalLoginRewards::tapClaim() {
    if (isPaused())
        return;
    const PayoutHold hold;
    hold.until(*this);
    // Subscribed before the claim is sent, so that no answer can come too early for it.
    _answer = LoginRewardGroups::onLoginRewardGroupClaimed().add(
        this, Asking::successOrMessage(
                  *this, [this](const auto &) { flyOut(); }, [hold](const auto &) { hold.release(); }));
    if (LoginRewardGroups::LoginRewardGroupClaim(_group->getInt("id")) != LoginRewardGroups::Sent)
        close(); // it has ended meanwhile
}

void ModalLoginRewards::flyOut() {
    interactabilityPause();
    SoundPlayer::PlaySound("Generic/Rise07");
    // The counters shall be in the light when the icons land.
    if (const auto blocker = object().component<ModalBlocker>(); blocker && blocker->blocker())
        fade(blocker->blocker()->component<Image>(), 0, 0.45f).ease(Ease::InQuad);
    // The flight calls back later, when the dialog may be gone, hence the check of `self`.
    const auto done = [self = Ref(this)] {
        if (self)
            self->close();
    };
    // Without a display for today there is no flight to wait for, and the dialog closes at once.
    if (_today)
        _today->aToB(done, 0.6f);
    else
        done();
}

// Takes back the mark that `show` has set, however the dialog ends.
void ModalLoginRewards::onDestruction() {
    LoginRewardGroups::SetModalOpen(false);
    MonoModal::onDestruction();
}
