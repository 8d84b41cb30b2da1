/*
 * Checks which music is heard as time passes, through fades, pauses, downloads, dialogs and
 * seasons. Every clip has a length of its own, and heard() gives the lengths of those now playing,
 * so Heard{4} means the clip "four". Tests write playlists and contexts as files first, start them
 * by name, and move time on with play().
 */
#include "ui/sound/MusicPlayer.h"

#include "core/time/ServerTime.h"
#include "engine/device/Preferences.h"
#include "tests/support/GameTest.h"
#include "tests/ui/sound/SoundTest.h"
#include "ui/sound/Music.h"

using namespace engine;

namespace {

class MusicPlayerTest : public SoundTest {
protected:
    MusicPlayerTest() {
        sound("four", 4);
        sound("five", 5);
        sound("six", 6);
        list("four", R"({"clip": "four"})");
        list("five", R"({"clip": "five"})");
        list("both", R"({"clip": "four", "pitchPercent": 1.25}, {"clip": "five"})");
    }

    // The tracks are JSON objects with commas between them. Writing a list again under the same
    // name replaces it.
    static void list(const std::string &name, const std::string &tracks) {
        put("playlists/" + name + ".json", R"({"tracks": [)" + tracks + "]}");
    }
    static void start(const std::string &name) {
        MusicPlayer::Singleton()->play(Resources::load<MusicPlayListDefinition>(name));
    }
    static void context(const std::string &name, const std::string &content) {
        put("templates/" + name + ".xml", "<object name='" + name + "'>" + content + "</object>");
    }
    // The Game is built on the first call and kept, so later calls enter a context in a game that
    // is already there.
    void open(const std::string &name) {
        if (!Game::Singleton())
            build("<object><Game enabled='false'/></object>");
        Game::Singleton()->beginWith(name);
        Game::Singleton()->toContext(name);
    }
    static float volume() { return Mixer::volume(MixerGroup::Music); }
};

} // namespace

TEST_F(MusicPlayerTest, TheFirstListStartsAtOnceAndLaterOnesAfterAFade) {
    start("four");
    EXPECT_EQ(heard(), Heard{4});
    play(9);
    // A change takes a fade of about 2 s: at 1.9 s the old track is still there but almost silent,
    // and by 4.1 s the new one is at full volume.
    start("five");
    play(1.9);
    EXPECT_EQ(heard(), Heard{4}) << "one track alone repeats";
    EXPECT_LT(volume(), 0.1f);
    play(2.2);
    EXPECT_EQ(heard(), Heard{5});
    EXPECT_EQ(volume(), 1);

    // No list at all ends the music, again with a fade first.
    MusicPlayer::Singleton()->play(nullptr);
    play(2);
    EXPECT_EQ(heard(), Heard{5});
    play(1.1);
    EXPECT_EQ(heard(), Heard());
}

TEST_F(MusicPlayerTest, TracksFollowOneAnotherAndAListStartsOnlyOnce) {
    start("five");
    start("four");
    play(1.5);
    start("both");
    play(1.9);
    EXPECT_EQ(heard(), Heard{5}) << "the earlier start was dropped";
    play(3);
    EXPECT_EQ(heard(), Heard{4});
    EXPECT_EQ(Mixer::pitch(MixerGroup::Music), 1.25f);
    // At a pitch of 1.25 the clip of 4 s is over after 3.2 s, so this little step reaches the
    // second track. Five seconds later the list has begun again.
    play(0.2);
    EXPECT_EQ(heard(), Heard{5});
    play(5);
    EXPECT_EQ(heard(), Heard{4});
}

// Who visits the town for half a minute at a time hears all of its music in the end.
TEST_F(MusicPlayerTest, APieceMayGoOnWhereItBrokeOff) {
    list("town", R"({"clip": "six", "resumes": true})");
    const auto position = [] { return MusicPlayer::Singleton()->object().component<AudioSource>()->position(); };
    start("town");
    play(1);
    start("five");
    play(2.5);
    // The fade took 2 s of the 2.5, so "five" has been playing for 0.5 s.
    EXPECT_NEAR(position(), 0.5, 0.1);
    start("town");
    play(2.5);
    EXPECT_EQ(heard(), Heard{6});
    // "six" was heard for 1 s and for the 2 s of its fade. It goes on from 3 s and has played 0.5
    // s since.
    EXPECT_NEAR(position(), 3.5, 0.1);
}

TEST_F(MusicPlayerTest, TheSwitchIsRememberedAndAPauseIsNot) {
    MusicPlayer::setPause(true);
    start("both");
    play(4);
    EXPECT_EQ(heard(), Heard());
    EXPECT_FALSE(Preferences::has("musicMute"));

    MusicPlayer::setMute(true);
    // The end of the pause brings no sound, because the switch is still off.
    MusicPlayer::setPause(false);
    EXPECT_EQ(heard(), Heard());
    EXPECT_EQ(Preferences::integer("musicMute"), 1);

    MusicPlayer::setMute(false);
    play(2);
    MusicPlayer::setMute(true);
    MusicPlayer::setMute(false);
    EXPECT_LT(volume(), 0.1f) << "it fades in";
    // Had the list gone on from where it was, 2 + 2.9 s would be past the 3.2 s of the first track
    // and "five" would be heard.
    play(2.9);
    EXPECT_EQ(heard(), Heard{4}) << "from the first track, and without the wait of the earlier start";
    EXPECT_EQ(volume(), 1);
}

TEST_F(MusicPlayerTest, ATrackMayBeADownload) {
    // The place is either the id of a row in the settings, whose value is the address, or an
    // address itself.
    const auto from = [](const std::string &place) { return R"({"clip": "five", "loadClipFrom": ")" + place + "\"}"; };
    const std::string site = "https://content.pellwick.example/";
    web["/seven"] = silence(7);
    web["/page"] = "<html>";
    table("settings", R"({"8": {"id": 8, "value": ""}, "9": {"id": 9, "value": ")" + site + R"(seven"}})");
    // A page that isn't sound makes the track fall back to its own clip, "five".
    const std::pair<std::string, Heard> cases[] = {{"9", {7}}, {"8", {5}}, {site + "page", {5}}, {site + "gone", {}}};
    for (const auto &[place, lengths] : cases) {
        list("download", from(place));
        // Going back to "four" each time keeps the music of one case from being taken for that of
        // the next.
        start("four");
        play(3);
        start("download");
        play(3);
        EXPECT_EQ(heard(), lengths) << place;
    }
}

TEST_F(MusicPlayerTest, AContextsMusicComesBackAfterThatOfADialog) {
    context("town", "<MusicPlayList playListDefinition='four' onContextStart='playIfOtherPlaylistPlaying'/>");
    open("town");
    open("town");
    Helpers::MusicRestartMain();
    play(1);
    EXPECT_EQ(volume(), 1) << "the same list goes on without a break";

    const auto dialog =
        build("<object><MusicPlayerComponent playlist='five' playlistBehaviour='playDuringLifetime'/></object>");
    play(3);
    EXPECT_EQ(heard(), Heard{5});
    // The dialog's list was bound to its lifetime, so destroying it brings back the context's.
    dialog->destroy();
    play(3);
    EXPECT_EQ(heard(), Heard{4});

    // Without that behaviour the list becomes the main one and outlives its component.
    // MusicStartNew doesn't change which list is the main one, so the restart returns to "five"
    // and not to "four".
    build("<object><MusicPlayerComponent playlist='five'/></object>")->destroy();
    Helpers::MusicStartNew("four");
    Helpers::MusicRestartMain();
    play(3);
    EXPECT_EQ(heard(), Heard{5});
}

TEST_F(MusicPlayerTest, AmbienceObeysTheSwitchButNotTheFades) {
    start("four");
    build("<object><AmbientMusicPlayer ambientMusic='six'/></object>");
    start("five");
    play(1.9);
    // The music is almost faded out at this point, while the ambience, in a mixer group of its
    // own, keeps its full volume.
    EXPECT_EQ(heard(), (Heard{4, 6}));
    EXPECT_EQ(Mixer::volume(MixerGroup::Ambience), 1);
    MusicPlayer::setMute(true);
    EXPECT_EQ(Mixer::volume(MixerGroup::Ambience), 0);
}

TEST_F(MusicPlayerTest, ASeasonBringsItsBackgroundAndItsMusic) {
    list("six", R"({"clip": "six"})");
    context("town", R"(<MusicPlayList playListDefinition="four"/>
        <object name="usual"/><object name="new"/><object name="next"/><object name="logo"><BackgroundSwapper
            _playList="#town" _musicSwap="true" _playListDefinition="five" _playListDefinitionNext="six"
            _startTime="100" _endTime="200" _startTimeNext="200" _endTimeNext="300"
            _backgroundDefault="#usual" _backgroundNew="#new" _backgroundNext="#next" _logo="#logo"/></object>)");
    // A season includes its start but not its end: 200 already belongs to the next one, and 300 is
    // usual again. The logo is shown in both seasons.
    const std::tuple<int, std::string, float> cases[] = {
        {99, "usual ", 4}, {100, "new logo ", 5}, {200, "next logo ", 6}, {300, "usual ", 4}};
    for (const auto &[now, names, length] : cases) {
        // The time is set before the context is opened, as that is when background and list are
        // chosen.
        ServerTime::set(now);
        open("town");
        std::string shown;
        for (const SceneObject *child : Game::Context()->rawChildren())
            shown += child->isShown() ? std::string(child->name()) + " " : "";
        EXPECT_EQ(shown, names);
        play(3);
        EXPECT_EQ(heard(), Heard{length}) << now;
    }
}

// Runs on GameTest itself, so the lobby's list comes from the game's own resources and not from
// files written by a test.
TEST_F(GameTest, TheTownGreetsWithTheLobbysMusicWhichOutlastsASceneLoad) {
    enter();
    const auto first = MusicPlayer::Singleton();
    EXPECT_EQ(first->currentPlaylist(), Resources::load<MusicPlayListDefinition>("lobby"));
    Game::Singleton()->reloadScene("contextWelcome");
    player.step(0.5);
    // The Ref taken before the load still works, so it is the same player, and the full volume
    // shows that no new fade has begun.
    EXPECT_TRUE(first->isPlaying());
    EXPECT_EQ(Mixer::volume(MixerGroup::Music), 1);
}
