/*
 * Logs one fixed set of events on three platforms and compares what reaches the attribution
 * service and the push service. The tokens sent depend on the platform, and some events and
 * attributes are held back from a provider.
 */
#include "core/config/Config.h"
#include "engine/services/Attribution.h"
#include "engine/services/PushMessages.h"
#include "engine/value/Json.h"
#include "platform/analytics/AnalyticsManager.h"
#include "tests/support/StagedGameTest.h"

using namespace engine;

namespace {

class AnalyticsTest : public StagedGameTest {
protected:
    // Starts the game anew, so the lists begin empty for each platform. The platform is set before
    // logging, because it decides which token an event is sent with.
    void logOn(DistributionPlatform platform) {
        perform("options --template dev/gallery; wait 0.1");
        Config::setDistributionPlatform(platform);
        Service<Attribution>::get().enabled = true;
        AnalyticsManager::LogEvent("adjust_video_token");
        AnalyticsManager::LogEvent("adjust_revenue_token",
                                   {{"revenue", 2.5}, {"currency", "EUR"}, {"transactionId", "t"}});
        // Has no price, unlike the last purchase, and does not reach the push service: its list
        // holds the cancellation first and then a single purchase.
        AnalyticsManager::LogEvent("purchase", {{"iap_id", 1}, {"currencyCode", "EUR"}});
        AnalyticsManager::LogEvent("purchase_cancelled", {{"iap_id", 1}});
        AnalyticsManager::LogEvent("purchase", {{"iap_id", 1}, {"currencyCode", "EUR"}, {"price", 2.5}});
    }
    static const auto &tracked() { return Service<Attribution>::get().tracked; }
    static const auto &messaged() { return Service<PushMessages>::get().events; }
};

TEST_F(AnalyticsTest, EachProviderHearsOnlyWhatItsSettingNames) {
    logOn(DistributionPlatform::GooglePlay);
    ASSERT_EQ(tracked().size(), 2u);
    EXPECT_EQ(tracked()[0].token, "video");
    EXPECT_EQ(tracked()[1].revenue, 2.5);
    EXPECT_EQ(messaged(), (std::vector<std::string>{"purchase_cancelled", "purchase"}));
    AnalyticsManager::LogAttribute("level", 7);
    AnalyticsManager::LogAttribute("name", "Sal");
    // The level is passed on, but the name is not.
    EXPECT_EQ(json::encode(Service<PushMessages>::get().attributes), R"({"level":7})");

    logOn(DistributionPlatform::AmazonApps);
    EXPECT_EQ(tracked().at(0).token, "amazon-video");

    logOn(DistributionPlatform::FacebookCanvas);
    EXPECT_TRUE(tracked().empty());
    EXPECT_TRUE(messaged().empty());
}

} // namespace
