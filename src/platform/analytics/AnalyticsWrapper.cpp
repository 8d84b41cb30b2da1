/*
 * Turns typed calls into named events of the `UsageAnalytics` service. Most methods put their own
 * parameters into a map and give it, with the caller's extra data, to `logStandard`, which merges
 * the two and logs the result. `Custom` and `PushNotificationEnable` have nothing to merge and go
 * to the service directly. No state is kept between calls, so the order and the pairing of events
 * are up to the callers.
 */
#include "platform/analytics/AnalyticsWrapper.h"

#include "engine/services/UsageAnalytics.h"
#include "engine/value/Convert.h"
#include "engine/value/Enum.h"

using namespace engine;

// Merges both maps into one flat map. `arguments` is a copy, so it can be changed freely. The
// extra data is set last and wins over a parameter with the same key: level 3 with `{"level": 4}`
// in the extra data is logged as level 4.
static void logStandard(const std::string &name, ValueMap arguments, const ValueMap &eventData) {
    for (const auto [key, value] : eventData)
        arguments.set(key, value);
    Service<UsageAnalytics>::get().log(name, arguments);
}

// Takes no extra data from the caller. `source` and `target` use that place instead, and end up
// beside `type` in the same flat map.
void AnalyticsWrapper::StoreOpened(StoreType type, std::string_view source, std::string_view target) {
    logStandard("StoreOpened", {{"type", enumName(type)}}, {{"source", source}, {"target", target}});
}

// The type travels as the enumerator's name, so renaming an enumerator changes the value that is
// reported.
void AnalyticsWrapper::StoreItemClick(StoreType type, std::string_view itemId, const ValueMap &eventData) {
    logStandard("StoreItemClick", {{"type", enumName(type)}, {"itemId", itemId}}, eventData);
}

// The key for `transactionContext` is the shorter `context`. Extra data that uses `context` for
// something else would replace it.
void AnalyticsWrapper::ItemAcquired(AcquisitionType type, std::string_view transactionContext, float amount,
                                    std::string_view itemId, const ValueMap &eventData) {
    logStandard("ItemAcquired",
                {{"type", enumName(type)}, {"context", transactionContext}, {"amount", amount}, {"itemId", itemId}},
                eventData);
}

// The four ad events send the same three keys, so only the event's name tells which stage of the
// advertisement is meant.
void AnalyticsWrapper::AdOffer(bool rewarded, AdNetwork network, std::string_view placementId,
                               const ValueMap &eventData) {
    logStandard("AdOffer", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}},
                eventData);
}

void AnalyticsWrapper::PushNotificationEnable() {
    Service<UsageAnalytics>::get().log("PushNotificationEnable", {});
}

// The name and the data go out just as they come. Nothing keeps a caller from using the name of a
// standard event.
void AnalyticsWrapper::Custom(const std::string &name, const ValueMap &eventData) {
    Service<UsageAnalytics>::get().log(name, eventData);
}

// The same extra data goes with each entry. Amounts of `{"a": 2, "b": 5}` give two events, and an
// empty map gives none.
void AnalyticsWrapper::ItemsAcquired(AcquisitionType type, std::string_view transactionContext, const Data &amounts,
                                     const Data &eventData) {
    // The amount narrows to a float, which holds whole numbers exactly only up to 16777216. An
    // amount of 16777217 is logged as 16777216.
    for (const auto [itemId, amount] : amounts)
        ItemAcquired(type, transactionContext, float(convert::toDouble(amount)), itemId, eventData);
}

// Has the same keys as `ItemAcquired`, and the amount goes out with the sign it came with. The
// event's name alone says that the items were spent.
void AnalyticsWrapper::ItemSpent(AcquisitionType type, std::string_view transactionContext, float amount,
                                 std::string_view itemId, const Data &eventData) {
    logStandard("ItemSpent",
                {{"type", enumName(type)}, {"context", transactionContext}, {"amount", amount}, {"itemId", itemId}},
                eventData);
}

void AnalyticsWrapper::AdSkip(bool rewarded, AdNetwork network, std::string_view placementId, const Data &eventData) {
    logStandard("AdSkip", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}},
                eventData);
}

void AnalyticsWrapper::AdComplete(bool rewarded, AdNetwork network, std::string_view placementId,
                                  const Data &eventData) {
    logStandard("AdComplete", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}},
                eventData);
}

void AnalyticsWrapper::PostAdAction(bool rewarded, AdNetwork network, std::string_view placementId,
                                    const Data &eventData) {
    logStandard("PostAdAction", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}},
                eventData);
}

void AnalyticsWrapper::FirstInteraction(std::string_view actionId, const Data &eventData) {
    logStandard("FirstInteraction", {{"actionId", actionId}}, eventData);
}

// Nothing checks that a tutorial was started before its steps or its end are logged. The shared
// `tutorialId` is what links these events, so callers have to pass the same one throughout.
void AnalyticsWrapper::TutorialStart(std::string_view tutorialId, const Data &eventData) {
    logStandard("TutorialStart", {{"tutorialId", tutorialId}}, eventData);
}

// The index is neither checked nor shifted. Whether steps count from 0 or from 1 is the caller's
// choice.
void AnalyticsWrapper::TutorialStep(int stepIndex, std::string_view tutorialId, const Data &eventData) {
    logStandard("TutorialStep", {{"stepIndex", stepIndex}, {"tutorialId", tutorialId}}, eventData);
}

void AnalyticsWrapper::TutorialSkip(std::string_view tutorialId, const Data &eventData) {
    logStandard("TutorialSkip", {{"tutorialId", tutorialId}}, eventData);
}

void AnalyticsWrapper::TutorialComplete(std::string_view tutorialId, const Data &eventData) {
    logStandard("TutorialComplete", {{"tutorialId", tutorialId}}, eventData);
}

// Has no parameters of its own, so the event carries exactly what the caller adds.
void AnalyticsWrapper::GameStart(const Data &eventData) {
    logStandard("GameStart", {}, eventData);
}

void AnalyticsWrapper::GameOver(const Data &eventData) {
    logStandard("GameOver", {}, eventData);
}

// The level goes into the map as the `Value` it is, without conversion to text.
void AnalyticsWrapper::LevelStart(const Level &level, const Data &eventData) {
    logStandard("LevelStart", {{"level", level}}, eventData);
}

void AnalyticsWrapper::LevelFail(const Level &level, const Data &eventData) {
    logStandard("LevelFail", {{"level", level}}, eventData);
}

void AnalyticsWrapper::LevelQuit(const Level &level, const Data &eventData) {
    logStandard("LevelQuit", {{"level", level}}, eventData);
}

void AnalyticsWrapper::LevelSkip(const Level &level, const Data &eventData) {
    logStandard("LevelSkip", {{"level", level}}, eventData);
}

void AnalyticsWrapper::LevelComplete(const Level &level, const Data &eventData) {
    logStandard("LevelComplete", {{"level", level}}, eventData);
}

void AnalyticsWrapper::LevelUp(const Level &level, const Data &eventData) {
    logStandard("LevelUp", {{"level", level}}, eventData);
}

void AnalyticsWrapper::AchievementStep(int stepIndex, std::string_view achievementId, const Data &eventData) {
    logStandard("AchievementStep", {{"stepIndex", stepIndex}, {"achievementId", achievementId}}, eventData);
}

void AnalyticsWrapper::AchievementUnlocked(std::string_view achievementId, const Data &eventData) {
    logStandard("AchievementUnlocked", {{"achievementId", achievementId}}, eventData);
}

void AnalyticsWrapper::ScreenVisit(std::string_view screenName, const Data &eventData) {
    logStandard("ScreenVisit", {{"screenName", screenName}}, eventData);
}

void AnalyticsWrapper::PushNotificationClick(std::string_view messageId, const Data &eventData) {
    logStandard("PushNotificationClick", {{"messageId", messageId}}, eventData);
}

// Says nothing of the message itself unless the caller puts that into the extra data.
void AnalyticsWrapper::ChatMessageSent(const Data &eventData) {
    logStandard("ChatMessageSent", {}, eventData);
}
