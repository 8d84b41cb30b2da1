/*
 * Trades a reward for the permission to send notifications. `onCreation` picks the panel's state
 * from platform, permission, setting and switch. From the offer, a tap leads through the game's
 * own confirmation to the system's question, and a yes there claims the bonus from the server and
 * turns the switch on.
 */
#include "platform/notifications/SharedIOSNotificationIncent.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/creation/Creation.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "platform/notifications/NotificationChoice.h"
#include "platform/notifications/NotificationWrapper.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

// The message shows the payout from the server's answer, not the one that the panel offered. A
// failed request shows nothing.
static void claimBonus() {
    ServerBase::IOSNotifBonus([](const ServerRequest::Ref &request) {
        if (!request->succeeded())
            return;
        const auto message = ModalMessage::Make(LocalizationLoader::GetLocalized("Source.YOU_GOT_2"),
                                                Helpers::GetMML(request->parsed()["payout"]));
        TransformExtensions::SetCanvasLayer(message->object(), CanvasManager::Layer::TopMost);
    });
}

struct SharedIOSNotificationIncent::ParentState : MonoStateMachine::ParentState<SharedIOSNotificationIncent> {};
struct SharedIOSNotificationIncent::StateNotAvailable : ParentState {};
struct SharedIOSNotificationIncent::StateAlreadyAsked : ParentState {};
// The reward is drawn on entry, so `payout` has to be set before the change to this state.
struct SharedIOSNotificationIncent::StateNeverAsked : ParentState {
    void enter(const ValueMap &) override { _m->reward->show(_m->payout, true); }
};
struct SharedIOSNotificationIncent::StateJustAsked : ParentState {};
struct SharedIOSNotificationIncent::StateBecameRegistered : ParentState {};

REGISTER(SharedIOSNotificationIncent, MonoStateMachine) {
    field("reward", &SharedIOSNotificationIncent::reward).required();
    method("tapPrompt", &SharedIOSNotificationIncent::tapPrompt);
    state<StateNotAvailable>("StateNotAvailable");
    state<StateAlreadyAsked>("StateAlreadyAsked");
    state<StateNeverAsked>("StateNeverAsked");
    state<StateJustAsked>("StateJustAsked");
    state<StateBecameRegistered>("StateBecameRegistered");
}

Ref<SharedIOSNotificationIncent> SharedIOSNotificationIncent::Make() {
    return Helpers::create<SharedIOSNotificationIncent>("shared/sharedIOSNotificationIncent");
}

void SharedIOSNotificationIncent::onCreation() {
    MonoStateMachine::onCreation();
    // The permission is looked at first. An undecided player gets the offer only while the setting
    // exists and the switch is off; with the switch on, the panel counts as not available, as it
    // does on other platforms.
    const bool isApple = Config::DistributionPlatform() == DistributionPlatform::AppleAppStore;
    if (isApple && NotificationWrapper::GetPermissionState() == NotificationWrapper::Permission::Authorized) {
        toState<StateAlreadyAsked>();
    } else if (isApple && Helpers::SettingExists("notif_incent") && !NotificationChoice::isSwitchedOn()) {
        payout = Helpers::settingMML("notif_incent");
        toState<StateNeverAsked>();
    } else {
        toState<StateNotAvailable>();
    }
}

void SharedIOSNotificationIncent::tapPrompt() {
    // Once the question has been put, the state is another one, and further taps do nothing.
    if (!isIn<StateNeverAsked>())
        return;
    // The confirmation can outlast the panel, so the reference is checked before use.
    const auto yes = [self = Ref(this)] {
        if (self)
            self->prompt();
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.REGISTER_FOR_PUSH_NOTIFICATIONS"), payout, yes);
}

// The bonus is the player's also when the panel has gone by the time of the answer.
void SharedIOSNotificationIncent::prompt() {
    // The yes to the game's own offer is noted before the system asks, and stays noted whatever
    // the answer there.
    NotificationChoice::setAccepted(true);
    // The state changes before the request, as the answer may move it on to
    // `StateBecameRegistered`. After a no, or without a provider, it stays here.
    toState<StateJustAsked>();
    NotificationWrapper::PromptForPushNotificationsWithUserResponse([self = Ref(this)](bool allowed) {
        if (!allowed)
            return;
        if (self)
            self->toState<StateBecameRegistered>();
        claimBonus();
        // When the server agrees, the switch is on, and from then on `onCreation` makes no further
        // offer.
        NotificationChoice::switchTo(true);
    });
}
