#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/device/Folder.h"
#include "engine/device/Worker.h"
#include "engine/object/Resources.h"
#include "tests/support/EngineTest.h"

#include <sndfile.h>

using namespace engine;

namespace {

// The bytes of a sound file of that length, with nothing to hear in it.
std::string silence(float seconds, int rate = 8000, int format = SF_FORMAT_OGG | SF_FORMAT_VORBIS) {
    const std::string path = Folder::persistent().path("silence");
    SF_INFO info = {};
    info.samplerate = rate;
    info.channels = 1;
    info.format = format;
    SNDFILE *file = sf_open(path.c_str(), SFM_WRITE, &info);
    const std::vector<short> samples(std::size_t(float(rate) * seconds));
    sf_write_short(file, samples.data(), sf_count_t(samples.size()));
    sf_close(file);
    return *Folder::persistent().read("silence");
}

class AudioTest : public EngineTest {
protected:
    AudioTest() {
        source->onEnd.listen(nobody, [this] { ++ends; });
    }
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

} // namespace

TEST_F(AudioTest, EndsAfterItsLengthHeardOrNot) {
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
        play(length - 0.04);
        EXPECT_EQ(ends, 0) << what;
        play(0.08);
        EXPECT_EQ(ends, 1) << what;
        EXPECT_FALSE(source->isPlaying()) << what;
    }
    source->clip = nullptr;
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
    EXPECT_EQ(Resources::load<AudioClip>("audio/core/Cards/flip"), flip);
    EXPECT_FALSE(Resources::load<AudioClip>("Core/cards"));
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
    source->object().setActive(false);
    EXPECT_FALSE(source->isPlaying());
    play(0.2);
    source->object().setActive(true);
    source->loop = true;
    source->play();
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
    Mixer::toSnapshot("TransitionMusicOn", 1);
    EXPECT_NEAR(Mixer::volume(MixerGroup::Music), 0.5f, 0.02f);
    play(0.5);
    EXPECT_NEAR(Mixer::volume(MixerGroup::Music), 0.75f, 0.02f);
    play(1);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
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
    play(0.6);
    EXPECT_EQ(ends, 1);
    Loop::pause(false);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
}

// Memory is made ready by what a file says of itself.
TEST_F(AudioTest, AFileWithAnAbsurdRateIsNoSound) {
    EXPECT_EQ(clip(silence(1e-6f, 2'000'000'000, SF_FORMAT_WAV | SF_FORMAT_PCM_16))->length(), 0);
}
