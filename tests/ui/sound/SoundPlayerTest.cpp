/*
 * Checks the sound and voice players by what the scene's audio sources are playing. The clips are
 * silent and differ in length, so heard() tells them apart by their seconds: 1 is "moo", 2
 * "barn/moo", 3 "neigh" and 4 a bundle's "bell". The tests start sounds, let time pass with play()
 * or frame(), and then compare heard() and the number of callbacks. Timing matters throughout,
 * because a clip that has run its length drops out of heard().
 */
#include "ui/sound/SoundPlayer.h"

#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"
#include "server/bundles/AssetBundleLoader.h"
#include "tests/ui/sound/SoundTest.h"
#include "ui/sound/VoicePlayer.h"

using namespace engine;

namespace {

class SoundPlayerTest : public SoundTest {
protected:
    SoundPlayerTest() {
        sound("moo", 1);
        sound("barn/moo", 2);
        sound("neigh", 3);
    }

    void loadBundle(const std::string &name, float seconds) {
        put("bundles/" + name + "/1/Editor/" + name + "/bell.ogg", silence(seconds));
        table("asset_bundles", R"({"1": {"id": 1, "name": ")" + name +
                                   R"(", "version": 1, "loading": "Lazy", "req_ml": "[]", "dependencies": "[]"}})");
        AssetBundleLoader::LoadAssetBundle(name, [] {});
        // The load gets a second to finish before the check below. A test that uses this helper
        // therefore starts its own sounds afterwards, or they would be over by then.
        play(1);
        ASSERT_TRUE(AssetBundleLoader::BundleExists(name));
    }

    int calls = 0;
    SoundPlayer::Callback count = [this] { ++calls; };
};

} // namespace

TEST_F(SoundPlayerTest, ThePoolGrowsToItsLimitAndBeyondOnlyByForce) {
    for (int i = 0; i < 12; ++i) {
        // The pauses of 0.05 s keep the calls from being merged as simultaneous. Twelve of them
        // take 0.6 s, less than the clip's 1 s, so the first is still playing when the last is
        // asked for.
        SoundPlayer::PlaySound("moo", 1, 1, false, count);
        play(0.05);
    }
    EXPECT_EQ(heard().size(), 10u);
    SoundPlayer::PlaySound("moo", 1, 1, true);
    EXPECT_EQ(heard().size(), 11u);
    play(1.1);
    EXPECT_EQ(calls, 12) << "also of those that were dropped";

    // By now the sources have fallen silent, so one more sound has to reuse one of them and the
    // number of sources stays the same.
    const std::size_t sources = Scene::all<AudioSource>().size();
    SoundPlayer::PlaySound("moo");
    EXPECT_EQ(Scene::all<AudioSource>().size(), sources);
}

TEST_F(SoundPlayerTest, WhatBeginsTogetherIsHeardOnce) {
    for (int i = 0; i < 5; ++i)
        SoundPlayer::PlaySound("moo", 1, 1, false, count);
    SoundPlayer::PlaySound("neigh");
    // The five calls for "moo" fall into the same frame and give one playing clip. "neigh" is
    // another clip and isn't merged with it.
    EXPECT_EQ(heard(), (Heard{1, 3}));
    SoundPlayer::PlaySound("moo", 1, 1, true);
    SoundPlayer::PlayLoopingSound("moo");
    EXPECT_EQ(heard().size(), 4u) << "what is forced, or stopped by its caller";
    play(1.1);
    // The merged calls still get their callbacks, one for each of the five.
    EXPECT_EQ(calls, 5);
}

TEST_F(SoundPlayerTest, TheCallbackComesHeardOrNot) {
    for (const bool mute : {false, true}) {
        calls = 0;
        SoundPlayer::setMute(mute);
        SoundPlayer::PlaySound("moo", 1, 2, false, count);
        EXPECT_EQ(heard().empty(), mute);
        // At double pitch the clip of 1 s lasts 0.5 s. The callback must be missing at 0.46 s and
        // there at 0.56 s, and muting must not change that.
        play(0.46);
        EXPECT_EQ(calls, 0);
        play(0.1);
        EXPECT_EQ(calls, 1);
    }

    calls = 0;
    // From here on nothing can be played: an absent file, an empty choice, an unknown key, an
    // unknown bundle and a player that has been destroyed. Each of the five still owes its
    // callback, and it comes a frame later, not from within the call.
    SoundPlayer::PlaySound("oink", 1, 1, false, count);
    EXPECT_EQ(complaints, std::vector<std::string>{"Could not load the sound effect: audio/oink"});
    SoundPlayer::PlayRandomSound({}, 1, 1, false, count);
    SoundPlayer::PlaySoundFromKey("pig", 1, 1, false, count);
    VoicePlayer::PlayVoiceFromAssetBundle("sty", "oink", 1, 1, false, count);
    SoundPlayer::Singleton()->object().destroy();
    SoundPlayer::PlaySound("moo", 1, 1, false, count);
    EXPECT_EQ(calls, 0);
    frame();
    EXPECT_EQ(calls, 5);
}

TEST_F(SoundPlayerTest, TheModeSaysWhereAPathIsLookedFor) {
    using Mode = SoundPlayer::IncludeAudioFileLocaiton;
    SoundPlayer::Singleton()->setAudioFileLocation("audio/barn/");
    // Mode::Yes looks in the set folder alone, and "audio/barn/" has no "neigh". The default mode
    // below finds it in "audio/" all the same, but prefers the folder's own "moo" of 2 s. Mode::No
    // takes the path as it is given.
    SoundPlayer::PlaySound("neigh", 1, 1, false, {}, Mode::Yes);
    EXPECT_EQ(complaints.size(), 1u);
    SoundPlayer::PlaySound("neigh");
    SoundPlayer::PlaySound("moo");
    SoundPlayer::PlaySound("audio/moo", 1, 1, false, {}, Mode::No);
    EXPECT_EQ(heard(), (Heard{3, 2, 1}));
}

TEST_F(SoundPlayerTest, ALoopGoesOnThroughMutingAndSceneLoadsAndItsSourceIsUsedAgain) {
    const auto loop = SoundPlayer::PlayLoopingSound("moo");
    SoundPlayer::setMute(true);
    EXPECT_EQ(Mixer::volume(MixerGroup::Effects), 0);
    EXPECT_FALSE(SoundPlayer::PlayLoopingSound("neigh"));
    Scene::setContent(addPlayers);
    Scene::load();
    // Three seconds are three times the clip's length, so it is still heard only because it loops.
    play(3);
    EXPECT_EQ(Scene::all<SoundPlayer>().size(), 1u);
    EXPECT_EQ(heard(), Heard{1});

    loop->stop();
    SoundPlayer::setMute(false);
    SoundPlayer::PlayPrioritySound("moo");
    // The kept pointer shows that the priority sound got the loop's old source. The silence after
    // 1.1 s shows that the source no longer loops.
    EXPECT_EQ(loop->group, MixerGroup::PriorityEffects);
    play(1.1);
    EXPECT_EQ(heard(), Heard());
}

TEST_F(SoundPlayerTest, AKeyNamesASoundOfTheGameOrOfABundle) {
    loadBundle("fair", 4);
    table("sound_effects", R"({"1": {"name": "horse", "path": "neigh"},
        "2": {"name": "bell", "path": "[\"bundle\",\"[\\\"fair\\\",\\\"bell\\\"]\"]"},
        "3": {"name": "broken", "path": "[\"bundle\",3]"}})");
    // A path may be plain or a list in JSON whose second member is itself a list in JSON. The
    // broken row has a number there and must stay silent without disturbing the other two.
    for (const char *key : {"broken", "horse", "bell"})
        SoundPlayer::PlaySoundFromKey(key);
    EXPECT_EQ(heard(), (Heard{3, 4}));
    play(0.05);
    SoundPlayer::PlaySoundFromAssetBundle("fair", "bell");
    play(0.05);
    SoundPlayer::PlayRandomSoundFromAssetBundle("fair", {"bell"});
    EXPECT_EQ(heard(), (Heard{3, 4, 4, 4}));
}

TEST_F(SoundPlayerTest, ThereIsNoSoundInSpace) {
    loadBundle("fair", 4);
    const glm::vec3 barn(300, 0, 0);
    EXPECT_THROW(SoundPlayer::PlaySound3D("moo", barn), std::logic_error);
    EXPECT_THROW(SoundPlayer::PlaySoundFromAssetBundle3D("fair", "bell", barn), std::logic_error);
    // While muted, the same call doesn't throw and still counts its callback within the clip's
    // time.
    SoundPlayer::setMute(true);
    SoundPlayer::PlaySound3D("moo", barn, 1, 1, count);
    play(1.1);
    EXPECT_EQ(calls, 1);
}

TEST_F(SoundPlayerTest, AnObjectSoundsWhenItComesIsTappedAndGoes) {
    const auto object = build(R"(<object><Button/><Toggle on="true"/><SoundComponent>
        <startSound><SoundEventData clips="moo"/></startSound>
        <clickSound><SoundEventData clips="barn/moo" volumes="0.5"/></clickSound>
        <destroySound><SoundEventData clips="neigh"/></destroySound></SoundComponent></object>)");
    play(0.1);
    // The toggle is built switched on, so this turns it off, which makes no sound. Turning it on
    // again does.
    object->component<Toggle>()->setOn(false);
    EXPECT_EQ(heard(), Heard{1});
    object->component<Toggle>()->setOn(true);
    // Without this pause the button's click would merge with the toggle's, since both play the
    // same clip.
    play(0.05);
    object->component<Button>()->submit();
    object->destroy();
    frame();
    EXPECT_EQ(heard(), (Heard{1, 2, 2, 3}));
}

TEST_F(SoundPlayerTest, AVoiceSpeaksThePlayersLanguageOrEnglish) {
    table("languages", R"({"1": {"id": 1, "code": "en", "active": 1}, "2": {"id": 2, "code": "de", "active": 1}})");
    row()->set("lang", "de");
    loadBundle("guide_en", 4);
    // There is no German bundle, only "guide_en". With the last argument false nothing stands in
    // for it, while the defaults below fall back to English.
    VoicePlayer::PlayLocalizedVoiceFromAssetBundle("guide", "bell", 1, 1, false, false);
    EXPECT_EQ(heard(), Heard());
    VoicePlayer::PlayLocalizedVoiceFromAssetBundle("guide", "bell");
    EXPECT_EQ(heard(), Heard{4});
}

TEST_F(SoundPlayerTest, VoicesHaveASwitchOfTheirOwnAndTurnTheRestDown) {
    SoundPlayer::setMute(true);
    VoicePlayer::PlayVoice("moo");
    VoicePlayer::setMute(true);
    VoicePlayer::PlayVoice("neigh");
    // "moo" goes on although voices were muted after it began; "neigh", asked for later, isn't
    // heard.
    EXPECT_EQ(heard(), Heard{1});

    VoicePlayer::DuckAudioForDuration(3, 0.5f);
    play(2.9);
    // A factor of 0.5 shows as a volume of 0.25. It holds until just before the 3 s are over, and
    // is gone by 3.6 s.
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 0.25f);
    play(0.7);
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
}
