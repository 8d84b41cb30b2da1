/*
 * Holds the steps that the lobby's queue runs, each of which decides whether it has something to
 * show and hands control back through goOn. Conditions that the game can test by itself come
 * first, so most visits cost little. A step that asks the server waits for the lobby a second time
 * before it opens a dialog, since the player may have gone elsewhere meanwhile. Answers can also
 * arrive after the queue has ended, which is why callbacks hold a Ref and test it. Payouts are
 * kept back by a PayoutHold from the request until their dialog.
 */
#include "social/lobby/MainQueue.h"

#include "contract/Letters.h"
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/start/RunParameters.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/base/Static.h"
#include "events/schedule/EventSync.h"
#include "events/seasonal/ModalChristmasEvent.h"
#include "events/seasonal/ModalCupidEducation.h"
#include "events/seasonal/SeasonProgress.h"
#include "platform/rating/RatingGet.h"
#include "platform/settings/ModalBonusCode.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "postgame/experience/ModalPlayerLevelUp.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "progression/login/LoginRewardGroupsSync.h"
#include "progression/tournaments/ModalPastResults.h"
#include "server/commands/catalogue/EventCommands.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "shop/sales/ModalSaleMainQueue.h"
#include "shop/sales/SalePackages.h"
#include "social/gifts/ModalFacebookGifts.h"
#include "social/lobby/MainState.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

constexpr int secondsBetweenGiftChecks = 600;
constexpr int winsForRescue = 10;

Static<bool> _LaunchCodes; // the launch's bonus code has had its turn

// A missing row set or row gives 0, the same as a row that holds 0. Callers needn't tell the two
// apart.
int numberIn(std::string_view rowSet, const Value &key, std::string_view column) {
    const auto rows = Game::Me()->getRowSet(rowSet);
    const auto row = rows ? rows->get({key}) : nullptr;
    return row ? row->getInt(column) : 0;
}

std::vector<MarrowenRowSet::Row> rowsOf(std::string_view rowSet) {
    const auto rows = Game::Me()->getRowSet(rowSet);
    return rows ? rows->rows() : std::vector<MarrowenRowSet::Row>();
}

// A dialog that couldn't be made holds nothing up.
void waitFor(const Ref<MonoModal> &dialog, MainQueue *queue, const std::function<void()> &goOn) {
    // Either branch leads to goOn, so a caller may pass an empty Ref to say that there is nothing
    // to show.
    if (dialog)
        dialog->then(queue, goOn);
    else
        goOn();
}

bool mayReceiveGifts() {
    const bool hiddenByStore = Config::DistributionPlatform() == DistributionPlatform::AmazonApps &&
                               Helpers::settingBool("amazon_hide_fb_gifting");
    return !hiddenByStore && PublishingEngine::AuthenticationFacebook::Connected() &&
           ModalFacebookGifts::GiftsEnabled();
}

// Since the schedule was last fetched: the server lists no event that is over.
bool hasTournamentJustEnded() {
    // An event without a type is passed over, and so is one that still runs, as endedAgo has to be
    // above 0.
    const auto sync = Game::Context<EventSync>();
    return sync && std::ranges::any_of(sync->getJoinedEvents(), [](const auto &event) {
               return event->type() && event->type()->id() == EventType::SoloTournament && event->endedAgo() > 0;
           });
}

// The running event of that type, unless the player has seen its promotion.
EventSync::EventRef eventToPromote(int type) {
    const auto event = EventSync::Current(type);
    return event && !SeasonProgress(event->subType()).hasSeenPromo() ? event : nullptr;
}

} // namespace

void MainQueue::claimBonusCode(const GoOn &goOn) {
    // The exchange returns the old value and sets the flag in one go. The first run reads the
    // launch parameter; later ones get an empty code, also in a new queue, because the flag is
    // static.
    const std::string code = std::exchange(*_LaunchCodes, true) ? "" : RunParameters::LaunchParam("bonusCode");
    if (code.empty())
        return goOn();
    Helpers::ApplyBonusCode(code, [goOn](const auto &) { goOn(); });
}

void MainQueue::claimMobileBonus(const GoOn &goOn) {
    // Both counts have to be there: 3 mobile sessions and no desktop session give no bonus.
    const bool playsOnBoth =
        numberIn("stats", "mobile_sessions", "c") != 0 && numberIn("stats", "desktop_sessions", "c") != 0;
    if (!playsOnBoth || !Helpers::SettingExists("mobile_install_bonus") ||
        Game::Me()->personal()->getInt("mobile_reward") > 0)
        return goOn();
    // The hold is created with the request, so it stands before the answer can bring the payout. A
    // refusal releases it at once; otherwise it is tied to the message.
    ServerBase::ClaimMobileBonus([self = Ref(this), goOn, hold = PayoutHold()](const ServerRequest::Ref &request) {
        // goOn may be called without a queue here, because the callback that runStep passes tests
        // for that itself.
        if (!self || !request->succeeded()) {
            hold.release();
            return goOn();
        }
        self->whenLobbyIsInFront([self, goOn, hold] {
            const auto message = ModalMessage::Make(LocalizationLoader::GetLocalized("Source.MOBILE_BONUS_RECEIVED"),
                                                    Helpers::settingMML("mobile_install_bonus"), true);
            hold.until(*message);
            message->then(self.handle(), goOn);
        });
    });
}

void MainQueue::offerLoginRewards(const GoOn &goOn) {
    if (const auto rewards = object().component<LoginRewardGroupsSync>())
        rewards->mainQueue(goOn);
    else
        goOn();
}

void MainQueue::offerGifts(const GoOn &goOn) {
    // The time is 0 in a new queue, so its first check goes through. After a check at 1000 the
    // next is due at 1600.
    if (!mayReceiveGifts() ||
        Helpers::IsStillAhead(_LastFacebookGiftCheck + secondsBetweenGiftChecks, secondsBetweenGiftChecks))
        return goOn();
    // Noted before the answer, so a check that finds no gift or fails counts as well.
    _LastFacebookGiftCheck = ServerTime::get();
    ModalFacebookGifts::HasPendingGift([self = Ref(this), goOn](bool pending) {
        if (!self || !pending) {
            if (self)
                goOn();
            return;
        }
        self->whenLobbyIsInFront([self, goOn] {
            const Ref<StackableModal> gifts = ModalFacebookGifts::Make(false);
            ModalStack::Show(gifts);
            waitFor(gifts, &*self, goOn);
        });
    });
}

// Nobody is asked how he likes the town before he was welcomed to it.
void MainQueue::askForRating(const GoOn &goOn) {
    if (MainState::isLessonDue())
        return goOn();
    object().component<RatingGet>()->run(goOn);
}

void MainQueue::scrapCollection(const GoOn &goOn) {
    const auto collection = EventSync::Current(EventType::PlayerCollection);
    // With no collection running, each item is left over. While event 12 runs, items of event 11
    // are, and a single one is enough to send the command.
    const auto isLeftOver = [&](const auto &item) {
        return !collection || item->getInt("event_id") != collection->id();
    };
    if (std::ranges::any_of(rowsOf("collection_items"), isLeftOver))
        ServerBase::CollectionItemScrap(EventType::PlayerCollection, nullptr);
    // There is no dialog and nothing depends on the answer, so the queue doesn't wait for it.
    goOn();
}

// The letter of a tournament that ended while the game lay idle is still on the server.
void MainQueue::showPreviousResults(const GoOn &goOn) {
    if (!hasTournamentJustEnded())
        return showNewestResult(goOn);
    // The callback doesn't look at the outcome: after a refusal the letters already known are
    // searched.
    ServerBase::MessagesSync({this, [this, goOn](const auto &) { showNewestResult(goOn); }});
}

void MainQueue::showNewestResult(const GoOn &goOn) {
    // Only one result is shown, the latest that is unread. Of two with the same send_time the
    // first in the rows is kept, as the comparison is strict.
    MarrowenRowSet::Row newest;
    for (const auto &letter : rowsOf("messages"))
        if (letter->getInt("folder") == LetterFolder::Results && letter->getInt("read_time") == 0 &&
            (!newest || letter->getInt("send_time") > newest->getInt("send_time")))
            newest = letter;
    if (!newest)
        return goOn();
    whenLobbyIsInFront([newest, goOn] { ModalPastResults::Make(newest, goOn); });
}

// One dialog for each level. When the server hasn't granted the level, the next visit tries again.
void MainQueue::levelUp(const GoOn &goOn) {
    if (!ModalPlayerLevelUp::IsDue())
        return goOn();
    // The level is read before the dialog and compared after it. Going from 4 to 5 starts another
    // round, which ends when nothing more is due. If it is still 4, the step ends, as the same
    // dialog would otherwise come back without end.
    const int before = Game::Me()->level();
    waitFor(ModalPlayerLevelUp::Make(), this, [this, goOn, before] {
        if (Game::Me()->level() > before)
            levelUp(goOn);
        else
            goOn();
    });
}

// One package for each pass, until none is left or a pass brings nothing.
void MainQueue::restoreSalePackage(const GoOn &goOn) {
    // Here goOn is used only when there is nothing to recover. Once a request is out, the step
    // goes on through doNext itself, which skips onQueueAfterStep.
    if (!SalePackages::hasRecoverablePackage())
        return goOn();
    ServerBase::SalePackagesRecover([self = Ref(this), hold = PayoutHold()](const ServerRequest::Ref &request) {
        const Value paid = request->parsed()["payout"];
        // A success without a payout ends the step too. If the package still counted as
        // recoverable, another pass would ask for it again and again.
        if (!self || !request->succeeded() || paid.isNone()) {
            hold.release();
            if (self)
                self->doNext();
            return;
        }
        self->whenLobbyIsInFront([self, hold, paid] {
            const auto message =
                ModalMessage::Make(LocalizationLoader::GetLocalized("Source.MISSING_SALES_PACKAGES"), nullptr, true);
            message->then(self.handle(), [self, hold, paid] {
                // The message comes first, then the payout, then the next pass. With two packages
                // the third pass finds none and calls the function given here, which moves the
                // queue on.
                hold.present(Helpers::GetMML(paid))->then(self.handle(), [self] {
                    self->restoreSalePackage([self] { self->doNext(); });
                });
            });
        });
    });
}

void MainQueue::showDailySale(const GoOn &goOn) {
    const auto sales = object().component<SalePackages>();
    sales->getPackages([self = Ref(this), sales, goOn](const SalePackages::Sales &) {
        // The list is read only once the lobby is in front, because a sale may have run out during
        // the wait. An empty one makes waitFor go on at once.
        if (self)
            self->whenLobbyIsInFront([self, sales, goOn] {
                waitFor(sales->activeSalePackages().empty() ? nullptr : ModalSaleMainQueue::Make(), &*self, goOn);
            });
    });
}

void MainQueue::promoteSpecialEvent(const GoOn &goOn) {
    // At most one promotion is shown in a visit, and the seasonal calendar goes first. The rescue
    // needs 10 games won, so a player with 9 passes through.
    if (eventToPromote(EventType::SeasonalCalendar))
        return waitFor(ModalChristmasEvent::Make(), this, goOn);
    if (const auto rescue = eventToPromote(EventType::Rescue); rescue && Helpers::GamesWon() >= winsForRescue)
        return waitFor(ModalCupidEducation::Make(rescue->subType(), nullptr), this, goOn);
    goOn();
}
