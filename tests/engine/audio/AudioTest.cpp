/*
 * Plays generated sound files and checks when they end, how loud each mixer group is and what a
 * pretended output device hears. AudioTest works without looking at a device: time passes through
 * play and frame, and ends counts the reports. AudioOnHeadphonesTest adds headphones that can be
 * plugged in and pulled out, and reads the position within a sound from its loudness.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/device/Folder.h"
#include "engine/device/Worker.h"
#include "engine/object/Resources.h"
#include "tests/support/EngineTest.h"
#include "tests/support/Headphones.h"

#include <sndfile.h>

using namespace engine;

namespace {

constexpr int wav = SF_FORMAT_WAV | SF_FORMAT_PCM_16;

// The bytes of a sound file of that length. It grows louder by so much a second, so that one hears where it is.
std::string growing(float perSecond, float seconds, int rate = Headphones::rate, int format = wav) {
    // The same path is used each time, which works because the bytes are returned and the file
    // isn't needed afterwards.
    const std::string path = Folder::persistent().path("sound");
    SF_INFO info = {};
    info.samplerate = rate;
    info.channels = 1;
    info.format = format;
    SNDFILE *file = sf_open(path.c_str(), SFM_WRITE, &info);
    std::vector<short> samples(std::size_t(float(rate) * seconds));
    // The value has to fit into a short. The steepest use, 3000 a second for 9 seconds, ends near
    // 27000.
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = short(perSecond * float(i) / float(rate));
    sf_write_short(file, samples.data(), sf_count_t(samples.size()));
    // Closing completes the header and writes what is buffered, so it has to come before reading.
    sf_close(file);
    return *Folder::persistent().read("sound");
}
std::string silence(float seconds, int rate = 8000, int format = SF_FORMAT_OGG | SF_FORMAT_VORBIS) {
    return growing(0, seconds, rate, format);
}

class AudioTest : public EngineTest {
protected:
    AudioTest() {
        source->onEnd.listen(nobody, [this] { ++ends; });
    }
    // Destroys what clip made and what tests put into the list themselves, and skips empty
    // entries.
    ~AudioTest() override {
        for (const Ref<AudioClip> &clip : clips)
            if (clip)
                clip->destroy();
    }
    Ref<AudioClip> clip(std::string bytes) { return clips.emplace_back(AudioClip::make(std::move(bytes))); }

    Ref<AudioSource> source = SceneObject::make("source")->add<AudioSource>();
    std::vector<Ref<AudioClip>> clips;
    int ends = 0;
};

class AudioOnHeadphonesTest : public AudioTest {
protected:
    // Uses a source of its own, so its end isn't counted in ends.
    Ref<AudioSource> playing(std::string bytes, bool loops = false) {
        const Ref<AudioSource> one = SceneObject::make("one")->add<AudioSource>();
        one->clip = clip(std::move(bytes));
        one->loop = loops;
        one->play();
        return one;
    }
    // Plays on for so long, and tells how loud it is then.
    float hear(double seconds) {
        float loudness = 0;
        // Each round runs a frame, lets the audio thread catch up and only then takes 0.02 seconds
        // from the device, so the result doesn't depend on how threads are scheduled. The limit of
        // 1e-9 keeps a rounding rest from adding a round.
        for (; seconds > 1e-9; seconds -= 0.02) {
            frame();
            Audio::thread().settle();
            loudness = headphones.hear(0.02);
        }
        return loudness;
    }

    Headphones headphones;
};

} // namespace

TEST_F(AudioTest, EndsAfterItsLengthHeardOrNot) {
    // The length is that of the file divided by the pitch: 0.5 / 2.5 = 0.2 seconds. Muting changes
    // nothing about it, and an unreadable clip counts as 0 seconds long.
    const struct {
        const char *what;
        std::string bytes;
        float pitch;
        float muted;
        float length;
    } cases[] = {
        {"plain", silence(0.5f), 1, 0, 0.5f}, {"quick", silence(0.5f), 2.5f, 0, 0.2f},
        {"muted", silence(0.5f), 1, 1, 0.5f}, {"long, unpacked while it plays", silence(12), 1, 0, 12},
        {"unreadable", "no sound", 1, 0, 0},
    };
    for (const auto &[what, bytes, pitch, muted, length] : cases) {
        ends = 0;
        Mixer::setParameter("SFXVolume", muted);
        source->clip = clip(bytes);
        source->pitch = pitch;
        source->play();
        EXPECT_TRUE(source->isPlaying()) << what;
        // Stops 0.04 seconds short of the end, and the next call goes as far beyond it. For the
        // unreadable clip this is negative, and its end must not have been reported by play()
        // itself.
        play(length - 0.04);
        EXPECT_EQ(ends, 0) << what;
        play(0.08);
        EXPECT_EQ(ends, 1) << what;
        EXPECT_FALSE(source->isPlaying()) << what;
    }
    source->clip = nullptr;
    // The last case left ends at 1. A source without a clip reports an end too, by the next frame.
    source->play();
    frame();
    EXPECT_EQ(ends, 2) << "without a clip";
}

TEST_F(AudioTest, ClipsAreFoundByPathInAnyForm) {
    Folder::persistent().write("audio/Core/cards/Flip.ogg", silence(0.25f));
    Folder::persistent().write("audio/broken.ogg", "no sound");
    Folder::persistent().read("audio/broken.ogg"); // both are there now
    Resources::setFolders({Folder::persistent().path()});
    const Ref<AudioClip> flip = clips.emplace_back(Resources::load<AudioClip>("Core/cards/flip"));
    ASSERT_TRUE(flip);
    EXPECT_FLOAT_EQ(flip->length(), 0.25f);
    // Case and the leading folder name don't matter, and both forms give the same clip, not a
    // second copy.
    EXPECT_EQ(Resources::load<AudioClip>("audio/core/Cards/flip"), flip);
    EXPECT_FALSE(Resources::load<AudioClip>("Core/cards"));
    // A broken file still gives a clip, of length 0, with one complaint. A path that leads nowhere
    // gives none.
    const Ref<AudioClip> broken = clips.emplace_back(Resources::load<AudioClip>("broken"));
    EXPECT_EQ(broken->length(), 0);
    EXPECT_EQ(complaints.size(), 1u);
}

TEST_F(AudioTest, StoppedHiddenAndEndlessSoundsDontEnd) {
    source->clip = clip(silence(0.1f));
    source->play();
    source->stop();
    play(0.2);
    source->play();
    // Hiding the object stops its sound. Showing it again must not bring back a late end.
    source->object().setActive(false);
    EXPECT_FALSE(source->isPlaying());
    play(0.2);
    source->object().setActive(true);
    source->loop = true;
    source->play();
    // Ten times the length of the clip, without one end being reported.
    play(1);
    EXPECT_TRUE(source->isPlaying());
    EXPECT_EQ(ends, 0);
}

TEST_F(AudioTest, FortySoundsAtOnceAndTheirEndsMayBeginOthers) {
    std::vector<Ref<AudioSource>> sources;
    const Ref<AudioClip> tick = clip(silence(0.3f));
    for (int i = 0; i < 40; ++i) {
        const Ref<AudioSource> one = sources.emplace_back(SceneObject::make("one")->add<AudioSource>());
        one->clip = tick;
        // The first 40 ends start their source again from within the report, the next 40 don't, so
        // there are 80. Twice 0.3 seconds fit into the 0.8 that are played.
        one->onEnd.listen(nobody, [this, one] {
            if (++ends <= 40)
                one->play();
        });
        one->play();
    }
    play(0.1);
    Audio::thread().settle(); // the device is open now
    play(0.1);
    play(0.6);
    EXPECT_EQ(ends, 80);
}

TEST_F(AudioTest, TheMixBlendsFromWhatIsHeard) {
    Mixer::toSnapshot("TransitionMusicOff", 2);
    play(1);
    EXPECT_NEAR(Mixer::volume(MixerGroup::Music), 0.5f, 0.02f);
    // Turns round halfway, at 0.5. The new blend has to start there and not at 0 or 1: half of its
    // second later it is at 0.75.
    Mixer::toSnapshot("TransitionMusicOn", 1);
    EXPECT_NEAR(Mixer::volume(MixerGroup::Music), 0.5f, 0.02f);
    play(0.5);
    EXPECT_NEAR(Mixer::volume(MixerGroup::Music), 0.75f, 0.02f);
    play(1);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
    // The parameter mutes: 1 means silence, and only for its own group.
    Mixer::setParameter("MusicVolume", 1);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 0);
    EXPECT_EQ(Mixer::volume(MixerGroup::Effects), 1);
}

TEST_F(AudioTest, NothingIsHeardInTheBackground) {
    source->clip = clip(silence(0.5f));
    source->play();
    Loop::pause(true);
    for (const MixerGroup group : {MixerGroup::Effects, MixerGroup::Music, MixerGroup::Ambience})
        EXPECT_EQ(Mixer::volume(group), 0);
    // The volume is 0 but time goes on, so the sound of 0.5 seconds ends while the game is paused.
    play(0.6);
    EXPECT_EQ(ends, 1);
    Loop::pause(false);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
}

// Memory is made ready by what a file says of itself.
TEST_F(AudioTest, AFileWithAnAbsurdRateIsNoSound) {
    // The header claims two billion samples a second, though the file has only about 2000.
    EXPECT_EQ(clip(silence(1e-6f, 2'000'000'000, wav))->length(), 0);
}

TEST_F(AudioOnHeadphonesTest, WhatStillPlaysIsHeardOnTheNextDevice) {
    headphones.plugIn();
    const Ref<AudioSource> music = playing(growing(100, 100));
    // Measures how much louder the music gets in a second as the device hears it. Later loudness
    // divided by this gives the position in seconds.
    const float perSecond = hear(5) / 5;
    ASSERT_GT(perSecond, 10);
    headphones.pullOut();
    EXPECT_EQ(hear(0.5), 0);
    // Begun without a device and 30 times as steep. If it were heard after plugging in, it would
    // drown the music.
    playing(growing(3000, 9));
    EXPECT_EQ(hear(0.5), 0);
    headphones.plugIn();
    // 5 seconds heard, twice 0.5 without a device and 5 more make 11.
    EXPECT_NEAR(hear(5) / perSecond, 11, 1) << "the music where it is by now, and no late shout";

    headphones.pullOut();
    EXPECT_EQ(hear(40), 0);
    headphones.plugIn();
    // 11 + 40 + 16 = 67 seconds, still within the 100 of the file.
    EXPECT_NEAR(hear(16) / perSecond, 67, 1) << "also after a long time";
    music->stop();
    EXPECT_EQ(hear(1), 0);
}

TEST_F(AudioOnHeadphonesTest, TheFirstDeviceMayComeLate) {
    playing(growing(1000, 1), true);
    EXPECT_EQ(hear(300), 0);
    EXPECT_LT(Headphones::timesOpened, 10) << "a device that stays away is looked for seldom";
    headphones.plugIn();
    // The engine looks for a device only now and then, so it gets a minute to find this one.
    EXPECT_GT(hear(61), 0);
}

TEST_F(AudioOnHeadphonesTest, WhatIsDestroyedAsTheDeviceIsLostTakesNothingAlong) {
    headphones.plugIn();
    hear(1);
    const Ref<AudioSource> first = playing(growing(100, 100));
    playing(growing(100, 100));
    ASSERT_GT(hear(1), 0);
    headphones.pullOut();
    headphones.plugIn();
    // Moves the clock without running a frame, so the source is destroyed before the engine has
    // had a frame to deal with the new device. The other sound has to survive that.
    clock.step(5);
    first->object().destroy();
    EXPECT_GT(hear(1), 0);
}
