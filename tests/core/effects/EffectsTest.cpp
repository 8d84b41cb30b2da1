/*
 * Plays small scenes on the test's own clock and checks what the helper effects leave behind.
 * play() lets seconds pass, after which the tests read the scene, the played haptics or the
 * addresses handed to the opener. Sequence steps run in the order they were appended, so a wait
 * delays whatever follows it.
 */
#include "core/device/DeviceActions.h"
#include "core/effects/Particles.h"
#include "core/effects/SequenceSteps.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/services/Service.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

using EffectsTest = EngineTest;

TEST_F(EffectsTest, OverlappingEmissionsEndWithTheLast) {
    const auto system = SceneObject::make("sparks")->add<ParticleSystem>();
    Helpers::EmitFor(system, 2);
    play(1);
    Helpers::EmitFor(system, 5);
    // The second emission starts at 1 s and lasts 5, so it ends at 6 s. This stops at 5.9 s, long
    // after the first one's end at 2 s, which must not cut the second short.
    play(4.9);
    EXPECT_TRUE(system->emits());
    play(0.2);
    EXPECT_FALSE(system->emits());
    Helpers::EmitFor(system, 1);
    // The object goes while a second of emission is still to come; playing past that moment must
    // raise no complaint.
    system->object().destroy();
    play(2);
    EXPECT_TRUE(complaints.empty());
}

TEST_F(EffectsTest, AStepMovesItsObjectToALayerInItsTurn) {
    const auto coin = SceneObject::make("coin");
    coin->transform().setWorldPosition({300, 200, 0});
    Sequence steps = Sequence::make().wait(1);
    Helpers::AppendLayer(steps, coin, CanvasManager::Layer::Modal);
    Ref<SceneObject> parentAfter;
    Helpers::AppendCallback(steps, nobody, [&] { parentAfter = coin->parent(); });
    play(0.9);
    EXPECT_FALSE(coin->parent());
    play(0.2);
    EXPECT_TRUE(parentAfter);
    EXPECT_EQ(coin->parent(), CanvasManager::GetLayer(CanvasManager::Layer::Modal));
    // The new parent must not shift the coin: its world position outlives the move between
    // parents.
    EXPECT_NEAR(coin->transform().worldPosition().x, 300, 0.1);
}

TEST_F(EffectsTest, ThePhoneShakesOnlyWhenThePlayerLikesIt) {
    Helpers::Vibrate(HapticType::Success);
    Helpers::setVibrateEnabled(false);
    Helpers::Vibrate(HapticType::Failure);
    EXPECT_EQ(Service<Haptics>::get().played, std::vector{HapticType::Success});
}

TEST_F(EffectsTest, OpensOnlyWebAddresses) {
    std::vector<std::string> opened;
    Device::setOpener([&](const std::string &address) { opened.push_back(address); });
    Helpers::OpenUrl("https://play.pellwick.example/help");
    Helpers::OpenUrl("file:///bin/sh");
    EXPECT_EQ(opened, std::vector<std::string>{"https://play.pellwick.example/help"});
}

} // namespace
