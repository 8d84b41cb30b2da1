#pragma once

#include "server/requests/ServerRequest.h"

// For dialogs that show a group of login rewards: claiming the next one, and what is known of the group.
class LoginRewardGroups {
public:
    enum ClaimResult { Sent = 1, NoSuchGroup = -1, NotRunning = -2, NotDue = -3 };

    // These take the id of the player's row in "login_reward_groups_2". Without such a row the numbers are -1.
    static ClaimResult LoginRewardGroupClaim(int loginRewardGroupId, ServerData additionalParameters = {});
    static int NextClaimTime(int id);
    static int NextRewardId(int id);
    // The answer to each claim that was sent here.
    static engine::Event<ServerRequest::Ref> &onLoginRewardGroupClaimed();

    // These take an id of the table "login_reward_groups", and go by its times.
    static bool IsActive(int id);
    static bool IsActiveAndLocation(int id, std::string_view location);

    // Whether these times include the present. An end of -1 never comes.
    static bool IsRunning(int startTime, int endTime);

    static bool IsModalOpen();
    static void SetModalOpen(bool isOpen);
};
