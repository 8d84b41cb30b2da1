/*
 * Picks a background by the server's clock when the component is created and switches the other
 * ones off. The first span is tested before the second, so it wins where they overlap, and outside
 * both the default is shown. The logo and the change of music follow the same choice.
 */
#include "ui/scenery/BackgroundSwapper.h"

#include "core/time/ServerTime.h"
#include "engine/object/Register.h"
#include "ui/sound/MusicPlayList.h"
#include "ui/sound/MusicPlayListDefinition.h"

using namespace engine;

REGISTER(BackgroundSwapper, Component) {
    field("_playList", &BackgroundSwapper::_playList);
    field("_playListDefinition", &BackgroundSwapper::_playListDefinition);
    field("_playListDefinitionNext", &BackgroundSwapper::_playListDefinitionNext);
    field("_musicSwap", &BackgroundSwapper::_musicSwap);
    field("_startTime", &BackgroundSwapper::_startTime);
    field("_endTime", &BackgroundSwapper::_endTime);
    field("_startTimeNext", &BackgroundSwapper::_startTimeNext);
    field("_endTimeNext", &BackgroundSwapper::_endTimeNext);
    field("_backgroundNew", &BackgroundSwapper::_backgroundNew);
    field("_backgroundNext", &BackgroundSwapper::_backgroundNext);
    field("_backgroundDefault", &BackgroundSwapper::_backgroundDefault).required();
    field("_logo", &BackgroundSwapper::_logo);
}

void BackgroundSwapper::created() {
    const int now = ServerTime::Now();
    // With a start of 100 and an end of 200, 199 is inside and 200 is not. Two equal times, such
    // as the initial zeros, make an empty span.
    const bool isNew = _startTime <= now && now < _endTime;
    const bool isNext = !isNew && _startTimeNext <= now && now < _endTimeNext;
    const Ref<SceneObject> chosen = isNew ? _backgroundNew : isNext ? _backgroundNext : _backgroundDefault;
    // Compared by identity, so an object that fills two of the fields gets the same answer both
    // times. A span in use needs its own background, as a null choice matches none of them.
    for (const Ref<SceneObject> &background : {_backgroundNew, _backgroundNext, _backgroundDefault})
        if (background)
            background->setActive(background == chosen);
    if (_logo)
        _logo->setActive(isNew || isNext);

    const Ref<MusicPlayListDefinition> music = isNew ? _playListDefinition : isNext ? _playListDefinitionNext : nullptr;
    if (_musicSwap && music && _playList)
        _playList->updatePlaylist(music);
}
