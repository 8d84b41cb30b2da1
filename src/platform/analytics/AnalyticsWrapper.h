/*
 * Declares one static method for each kind of usage event, so that callers pass typed parameters
 * instead of spelling out event names and keys. Most methods also take a map of extra data, which
 * is merged into the event and may be left out. The class holds no state and needs no set-up call
 * of its own.
 */
#pragma once

#include "engine/value/ValueMap.h"

#include <string_view>

// The standard events of the service that counts how the game is used. For the game's own events, which go to other
// services, see `AnalyticsManager`.
class AnalyticsWrapper {
public:
    // The enumerators are sent by name, so their spelling is part of the reported data.
    enum class StoreType { Premium, Soft };
    // Separate from `StoreType` although the names match, so a store's type can't be passed for an
    // acquisition's by mistake.
    enum class AcquisitionType { Premium, Soft };
    // With a single enumerator, the network is the same in every ad event, but callers still have
    // to pass it.
    enum class AdNetwork { None };
    using Data = engine::ValueMap;
    using Level = engine::Value; // its name or its id

    // Unlike `StoreItemClick` it has no parameter for extra data: the three values are the whole
    // event.
    static void StoreOpened(StoreType type, std::string_view source, std::string_view target);
    static void StoreItemClick(StoreType type, std::string_view itemId, const Data &eventData = {});
    static void ItemAcquired(AcquisitionType type, std::string_view transactionContext, float amount,
                             std::string_view itemId, const Data &eventData = {});
    // One `ItemAcquired` for each entry: the amounts by item id.
    static void ItemsAcquired(AcquisitionType type, std::string_view transactionContext, const Data &amounts,
                              const Data &eventData = {});
    // There is no counterpart to `ItemsAcquired` for spending, so several items need one call
    // each.
    static void ItemSpent(AcquisitionType type, std::string_view transactionContext, float amount,
                          std::string_view itemId, const Data &eventData = {});

    // `rewarded` and `network` stand before the id in all four ad events. Keep that order when
    // adding another.
    static void AdOffer(bool rewarded, AdNetwork network, std::string_view placementId, const Data &eventData = {});
    static void AdSkip(bool rewarded, AdNetwork network, std::string_view placementId, const Data &eventData = {});
    static void AdComplete(bool rewarded, AdNetwork network, std::string_view placementId, const Data &eventData = {});
    static void PostAdAction(bool rewarded, AdNetwork network, std::string_view placementId,
                             const Data &eventData = {});

    static void FirstInteraction(std::string_view actionId, const Data &eventData = {});
    static void TutorialStart(std::string_view tutorialId, const Data &eventData = {});
    static void TutorialStep(int stepIndex, std::string_view tutorialId, const Data &eventData = {});
    static void TutorialSkip(std::string_view tutorialId, const Data &eventData = {});
    static void TutorialComplete(std::string_view tutorialId, const Data &eventData = {});

    static void GameStart(const Data &eventData = {});
    static void GameOver(const Data &eventData = {});
    // `Level` is a `Value`, so a caller can pass a number or a text. The events of one level can
    // only be matched if each call uses the same form.
    static void LevelStart(const Level &level, const Data &eventData = {});
    static void LevelFail(const Level &level, const Data &eventData = {});
    static void LevelQuit(const Level &level, const Data &eventData = {});
    static void LevelSkip(const Level &level, const Data &eventData = {});
    static void LevelComplete(const Level &level, const Data &eventData = {});
    static void LevelUp(const Level &level, const Data &eventData = {});
    static void AchievementStep(int stepIndex, std::string_view achievementId, const Data &eventData = {});
    static void AchievementUnlocked(std::string_view achievementId, const Data &eventData = {});

    static void ScreenVisit(std::string_view screenName, const Data &eventData = {});
    static void PushNotificationClick(std::string_view messageId, const Data &eventData = {});
    static void ChatMessageSent(const Data &eventData = {});
    static void PushNotificationEnable();
    // The data has no default here, so an event without data needs an explicit empty map.
    static void Custom(const std::string &name, const Data &eventData);

    // Standard events that this game doesn't report.
    static void IAPTransaction() {}
    // Like its neighbours it has an empty body and no parameters, so a call compiles and has no
    // effect.
    static void CutSceneStart() {}
    static void CutSceneSkip() {}
    static void UserSignup() {}
    static void SocialShare() {}
    static void SocialShareAccept() {}
    static void AnalyticsEventDebugCounter() {}
};
