#pragma once

#include "engine/object/Component.h"

class MusicPlayListDefinition;

// Lets any object bring music along: for as long as the object lives, or in place of the context's for good.
class MusicPlayerComponent : public engine::Component {
    REGISTERED;

public:
    enum class Behaviour { PlayAsMainTrack, PlayDuringLifetime };

    void created() override;
    void destroyed() override;

private:
    engine::Ref<MusicPlayListDefinition> playlist;
    Behaviour playlistBehaviour = Behaviour::PlayAsMainTrack;
};
