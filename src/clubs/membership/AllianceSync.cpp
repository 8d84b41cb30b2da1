/*
 * Compares the membership it remembers with the club the player has now, and tells of a loss. At
 * the start it also runs a chain of maintenance steps, in which a step that sends a command hands
 * over to the next by its answer. Apart from that it bundles calls for a sync: whoever asks while
 * a request is under way shares its answer, and that answer then serves later callers for a while.
 */
#include "clubs/membership/AllianceSync.h"

#include "clubs/membership/Alliance.h"
#include "clubs/membership/ClubRank.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/time/StillAhead.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "server/chat/SocketManager.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/dialogs/ModalMessage.h"

#include <algorithm>

using namespace engine;

namespace {

// Of the player, from one visit to the lobby to the next.
struct Membership {
    // Whose flags these are; another id at the start resets both.
    std::string player;
    bool isMember = false;
    // True from the player's own request to leave until its answer; a club that vanishes in
    // between raises no message.
    bool isLeaving = false;
};
// Lives outside the component, so that a loss that happened while no component was there still
// shows at the next start.
Static<Membership> known;

// The ids of the members for whom their rank says so.
std::vector<std::string> due(const Alliance &club, bool (ClubRank::*rule)(const MarrowenRow &) const) {
    std::vector<std::string> ids;
    for (const auto &member : club.members())
        if ((ClubRank::Of(*member).*rule)(*member))
            ids.push_back(member->getString("userid"));
    return ids;
}

} // namespace

REGISTER(AllianceSync, Component) {}

void AllianceSync::started() {
    // Without the reset, the membership of one player would be told as a loss to the next who has
    // no club.
    if (const auto me = Game::Me(); me && std::exchange(known->player, me->id()) != me->id())
        *known = {me->id()};
    if (const auto me = Game::Me(); me && me->defaultRow())
        listen(me->defaultRow()->onUpdate, [this](const auto &) { meUpdated(); });
    // Losing a room of the chat is the first sign of having been sent away.
    listen(SocketManager::OnChatRoomDeparted(), [this](const auto &) {
        // This only fetches fresh rows; whether the club is really lost is left to meUpdated.
        if (known->isMember && !known->isLeaving)
            ServerBase::AllianceSync(nullptr);
    });
    // The club may have gone before the listeners were there, so the first comparison can't wait
    // for an update.
    meUpdated();
    maintain();
}

void AllianceSync::meUpdated() {
    // The exchange yields the old state and stores the new one, so the message comes only on the
    // step from member to none. A second update without a club finds false and stays silent.
    if (std::exchange(known->isMember, myAlliance() != nullptr) && !known->isMember && !known->isLeaving)
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.MY_CLUB_LOST"));
}

void AllianceSync::LeaveClub() {
    // Set before the command goes out, as the rows may change ahead of the answer.
    known->isLeaving = true;
    ServerBase::AllianceLeave([](const ServerRequest::Ref &request) {
        known->isLeaving = false;
        // Success clears the membership here, so that the next comparison doesn't take the wish
        // for a loss; a refusal leaves it as it was.
        known->isMember = known->isMember && !request->succeeded();
        if (!request->succeeded() && Game::Me()->alliance())
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
    });
}

std::shared_ptr<Alliance> AllianceSync::myAlliance() const {
    const auto me = Game::Me();
    return me ? me->alliance() : nullptr;
}

void AllianceSync::maintain(std::function<void()> callback) {
    maintainFrom(0, std::move(callback));
}

// Each step looks at the rows as the answer before it left them.
void AllianceSync::maintainFrom(std::size_t first, std::function<void()> callback) {
    constexpr std::array steps{autoKick, autoDemote, autoPromote, timedAutoPromote};
    const auto club = myAlliance();
    // Goes on to the first step that sends something, then returns and leaves the rest to the
    // answer. With nobody idle enough to kick but someone to demote, step 0 passes, step 1 sends,
    // and its answer resumes at 2. If the club has gone by then, the remaining steps are skipped
    // and the callback runs.
    for (std::size_t step = first; club && step < steps.size(); ++step) {
        const Answered goOn = [sync = Ref(this), step, callback](const auto &) {
            // An answer that finds the component gone ends the chain.
            if (sync)
                sync->maintainFrom(step + 1, callback);
        };
        if (steps[step](*club, goOn))
            return;
    }
    if (callback)
        callback();
}

bool AllianceSync::autoKick(const Alliance &club, const Answered &answered) {
    const std::vector<std::string> idle = due(club, &ClubRank::kicksAsIdle);
    if (idle.empty())
        return false;
    // This command names the members. The two other steps that use due only need to know whether
    // there is anybody, and send no ids.
    ServerBase::AllianceKickAuto(idle, answered);
    return true;
}

bool AllianceSync::autoDemote(const Alliance &club, const Answered &answered) {
    if (due(club, &ClubRank::demotesAsIdle).empty())
        return false;
    ServerBase::AllianceIdleDemote{answered};
    return true;
}

bool AllianceSync::autoPromote(const Alliance &club, const Answered &answered) {
    const auto ranks = TypeSelect::Select("alliance_ranks");
    const auto isShort = [&](const auto &rank) { return ClubRank(rank->id()).needsFilling(club); };
    // One rank short of members is enough to ask; without the table of ranks nothing is sent.
    if (!ranks || std::ranges::none_of(*ranks, isShort))
        return false;
    ServerBase::AllianceFillMinRanks{answered};
    return true;
}

bool AllianceSync::timedAutoPromote(const Alliance &club, const Answered &answered) {
    if (due(club, &ClubRank::promotesByTime).empty())
        return false;
    ServerBase::AllianceTimedAutoPromote{answered};
    return true;
}

void AllianceSync::getSyncRequest(Answered callback) {
    // With the default of 60 and an answer from 1000, a call at 1030 gets that answer, and one at
    // 1100 sends a new request.
    if (_req && Helpers::IsRecent(lastRequestTime, Helpers::settingInt("alliance_Sync_cooldown", 60))) {
        if (callback)
            callback(_req);
        return;
    }
    // Stored even when empty, because the size tells whether a request is under way: the first to
    // wait sends it, the others just join.
    _callbacks.push_back(std::move(callback));
    if (_callbacks.size() == 1)
        fireSync();
}

void AllianceSync::fireSync() {
    ServerBase::AllianceSync({this, [this](const ServerRequest::Ref &request) { afterSync(request); }});
}

void AllianceSync::afterSync(const std::shared_ptr<ServerRequest> &request) {
    _req = request;
    lastRequestTime = ServerTime::Now();
    // The answer and its time are kept, and the list is emptied, before anyone is called. A
    // callback that asks again thus never adds to the list being walked.
    for (const Answered &callback : std::exchange(_callbacks, {}))
        if (callback)
            callback(request);
}
