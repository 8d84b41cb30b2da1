/*
 * Starts particle systems from field values, lets the test's time pass, and counts the particles
 * that are alive. Numbers that follow from a burst are exact, while those from a rate may be off
 * by two.
 */
#include "engine/draw/Canvas.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/object/Register.h"
#include "tests/support/EngineTest.h"

using namespace engine;

namespace {

class ParticleTest : public EngineTest {
protected:
    Ref<ParticleSystem> make(const ValueMap &fields) {
        const Ref<SceneObject> object = SceneObject::make("particles");
        // Switched off until the fields are read, so that the system is enabled with its burst and
        // its playWhenEnabled in place.
        object->setActive(false);
        const Ref<ParticleSystem> system = object->add<ParticleSystem>();
        EXPECT_TRUE(readFields(*system, fields, sceneContext()));
        object->setActive(true);
        return system;
    }
};

TEST_F(ParticleTest, ABurstCanBeReplayedWhileTheLastOneFlies) {
    const Ref<ParticleSystem> system = make(ValueMap{{"burst", 10}, {"lifetime", "1 1"}});
    EXPECT_EQ(system->count(), 10u);
    play(0.5);
    // Stopping leaves the first ten in flight. They end at 1.0 seconds, the second ten at 1.5, so
    // the looks at 1.1 and 1.7 find 10 and 0.
    system->stop();
    system->play();
    EXPECT_EQ(system->count(), 20u);
    play(0.6);
    EXPECT_EQ(system->count(), 10u);
    play(0.6);
    EXPECT_EQ(system->count(), 0u);
}

TEST_F(ParticleTest, EmissionIsSwitchedApartFromPlaying) {
    const Ref<ParticleSystem> system =
        make(ValueMap{{"rate", 100}, {"lifetime", "0.1 0.1"}, {"playWhenEnabled", false}});
    play(0.2);
    EXPECT_EQ(system->count(), 0u);
    system->play();
    play(0.2);
    // 100 a second, each living 0.1 seconds, leave about 10 alive at a time.
    EXPECT_NEAR(float(system->count()), 10, 2);
    system->setEmits(false);
    play(0.2);
    EXPECT_EQ(system->count(), 0u);
    EXPECT_TRUE(system->isPlaying());
    system->setEmits(true);
    play(0.2);
    EXPECT_NEAR(float(system->count()), 10, 2);
    system->object().setActive(false);
    EXPECT_EQ(system->count(), 0u);
}

} // namespace
