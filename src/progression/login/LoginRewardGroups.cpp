/*
 * Checks and sends claims for login reward groups, and reads their times. Two kinds of id are in
 * use: the claim and the two getters look up the player's own row, while the activity checks look
 * up the type table. A claim goes from the player's row to its type, then through the group's
 * period and the next claim time, before it is sent.
 */
#include "progression/login/LoginRewardGroups.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

namespace {

constexpr int noEnd = -1;

Static<bool> ModalOpen;
Static<Event<ServerRequest::Ref>> claimed;

std::shared_ptr<MarrowenRow> playerRow(int id) {
    return (*Game::Me())["login_reward_groups_2"]->get({id});
}

} // namespace

LoginRewardGroups::ClaimResult LoginRewardGroups::LoginRewardGroupClaim(int loginRewardGroupId,
                                                                        ServerData additionalParameters) {
    const auto row = playerRow(loginRewardGroupId);
    if (!row || !TypeSelect::Select("login_reward_groups", row->getInt("type_id")))
        return NoSuchGroup;
    const int now = ServerTime::get();
    const int end = row->getInt("end_time");
    // With an end of 100, a claim at 100 still passes and one at 101 doesn't. IsRunning() draws
    // the line one second earlier: at 100 it is already false.
    if (now < row->getInt("start_time") || (end < now && end != noEnd)) // its last second still counts
        return NotRunning;
    // The moment itself is allowed: if the next claim is at 500, 499 is refused and 500 is sent.
    if (now < row->getInt("next_claim_time"))
        return NotDue;
    ServerBase::LoginRewardsGroupClaim2(
        loginRewardGroupId, [](const ServerRequest::Ref &answer) { claimed->raise(answer); },
        std::move(additionalParameters));
    return Sent;
}

int LoginRewardGroups::NextClaimTime(int id) {
    const auto row = playerRow(id);
    return row ? row->getInt("next_claim_time") : -1;
}

int LoginRewardGroups::NextRewardId(int id) {
    const auto row = playerRow(id);
    return row ? row->getInt("next_claim_id") : -1;
}

Event<ServerRequest::Ref> &LoginRewardGroups::onLoginRewardGroupClaimed() {
    return *claimed;
}

bool LoginRewardGroups::IsActive(int id) {
    const auto group = TypeSelect::Select("login_reward_groups", id);
    return group && IsRunning(group->getInt("start_time"), group->getInt("end_time"));
}

bool LoginRewardGroups::IsActiveAndLocation(int id, std::string_view location) {
    // The second lookup needs no null check, because IsActive() is true only if the row exists.
    return IsActive(id) && TypeSelect::Select("login_reward_groups", id)->getString("location") == location;
}

bool LoginRewardGroups::IsRunning(int startTime, int endTime) {
    const int now = ServerTime::get();
    return startTime <= now && (now < endTime || endTime == noEnd);
}

bool LoginRewardGroups::IsModalOpen() {
    return *ModalOpen;
}

void LoginRewardGroups::SetModalOpen(bool isOpen) {
    *ModalOpen = isOpen;
}
