#pragma once

#include "engine/object/SceneObject.h"

class MusicPlayList;
class MusicPlayListDefinition;

// Dresses a screen for a season: in each of two spans of time it shows another background and a logo, and may bring
// other music. It looks at the server's clock once, when the screen is made.
class BackgroundSwapper : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    engine::Ref<MusicPlayList> _playList; // the screen's
    engine::Ref<MusicPlayListDefinition> _playListDefinition;
    engine::Ref<MusicPlayListDefinition> _playListDefinitionNext;
    bool _musicSwap = false;
    // In seconds since 1970. A span holds its start, but not its end.
    int _startTime = 0;
    int _endTime = 0;
    int _startTimeNext = 0;
    int _endTimeNext = 0;
    engine::Ref<engine::SceneObject> _backgroundNew;
    engine::Ref<engine::SceneObject> _backgroundNext;
    engine::Ref<engine::SceneObject> _backgroundDefault;
    engine::Ref<engine::SceneObject> _logo;
};
