#pragma once

#include "ui/modals/MonoModal.h"

// What the player may opt out of: targeted ads, notifications, the counting of how the game is used, and the terms
// altogether, which leads back to the welcome screen. Each of the first three has a small machine of its own, which
// shows what the server or the service holds, never what was only asked for.
class ModalPrivacySettings : public MonoModal {
    REGISTERED;

public:
    static engine::Ref<ModalPrivacySettings> Make();

    void tapTargetedAds();
    void tapOutNotifications();
    void tapOutEngineAnalytics();
    void tapOutVostrand();
    void tapTOS();
    void tapPP();

private:
    // Of the three machines.
    struct ParentStateOutAnalyticsArea : MonoState {};
    struct StateLoading : ParentStateOutAnalyticsArea {};
    struct StateOptOut : ParentStateOutAnalyticsArea {};
    struct StateOptedOut : ParentStateOutAnalyticsArea {};

    static void show(MonoStateMachine &machine, bool optedOut);
    void prepare();
    void determineTargetedAds();
    void OnOptOutStatus(bool optedOut);
    void updateNotificationButton();
    void afterOptOut();

    Object notificationsArea; // each area with its title
    Object targetedAdsArea;
    Object buttonTerms;
    Object buttonPrivacy;
    engine::Ref<MonoStateMachine> analyticsStateMachine;
    engine::Ref<MonoStateMachine> targetAdsOptOutMachine;
    engine::Ref<MonoStateMachine> notifOptOutMachine;
};
