/*
 * Reads play lists from JSON and supplies their tracks with clips, built in or downloaded.
 * MusicPlayer asks loadable() first; if that holds, it calls loadTrack() and waits for
 * TrackReady(), otherwise it takes playableClip() at once. A downloaded clip is kept in the track
 * and takes precedence from then on.
 */
#include "ui/sound/MusicPlayListDefinition.h"

#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/object/reading/JsonFile.h"
#include "server/downloads/RemoteAudioLoader.h"
#include "ui/sound/MusicPlayer.h"

using namespace engine;

REGISTER(MusicPlayListDefinition::MusicTrack, Registered) {
    field("clip", &MusicTrack::clip);
    field("loadClipFrom", &MusicTrack::loadClipFrom);
    field("fadeInTime", &MusicTrack::fadeInTime);
    field("fadeOutTime", &MusicTrack::fadeOutTime);
    field("pitchPercent", &MusicTrack::pitchPercent);
    field("volume", &MusicTrack::volume);
    field("resumes", &MusicTrack::resumes);
}

REGISTER(MusicPlayListDefinition, Object) {
    field("tracks", &MusicPlayListDefinition::tracks);
    field("shuffle", &MusicPlayListDefinition::shuffle);
}

static Ref<Object> readPlayList(const std::string &file, const std::string &) {
    auto *list = new MusicPlayListDefinition;
    JsonFile::read(file).setFieldsOf(*list);
    return list;
}

// Registered during static initialisation, so that a list can be loaded by its path below
// "playlists".
static const Resources::Registration kind(ClassInfo::of<MusicPlayListDefinition>(),
                                          {"playlists", {".json"}, readPlayList});

// MusicPlayer takes the track index modulo the count, so an empty list would divide by zero. The
// links to the list are set after the vector has its final size. Later growth could move the
// tracks, while downloads under way hold their addresses.
void MusicPlayListDefinition::fieldsWritten() {
    if (tracks.empty())
        tracks.emplace_back(); // a silent one
    for (MusicTrack &track : tracks)
        track._list = this;
}

bool MusicPlayListDefinition::MusicTrack::loadable() const {
    // A text that is a number names a row of the settings: "12" is loadable if row 12 exists and
    // its value isn't empty. Any other text is loadable unless it is empty.
    const auto id = convert::parseInteger(loadClipFrom);
    if (!id)
        return !loadClipFrom.empty();
    const auto setting = TypeSelect::Select("settings", *id);
    return setting && !setting->getString("value").empty();
}

void MusicPlayListDefinition::MusicTrack::loadTrack() {
    // Seven days of 86400 seconds.
    constexpr int week = 604800;
    // The track is a part of the list, so its address is good just as long as the list exists. The
    // callback holds the list's reference and tests that before it touches the track.
    const auto arrived = [this, list = _list](const Ref<AudioClip> &loaded) {
        if (!list)
            return;
        if (loaded->length() > 0) // what is no sound leaves the built-in clip in its place
            _loadedClip = loaded;
        // Reported for an unusable clip too, or the player would go on waiting and not fall back
        // to the built-in one.
        MusicPlayer::TrackReady(*this);
    };
    RemoteAudioLoader::LoadClip(arrived, loadClipFrom, true, week);
}
