#pragma once

#include "engine/object/Component.h"

class ToggleStateButton;

// The page dev/sound: the three pieces of music, some effects, and the player's two switches.
class SoundPage : public engine::Component {
    REGISTERED;

public:
    void started() override;

    void tapPiece(std::string playList);
    void switchSound(bool on);
    void switchMusic(bool on);

    // Such as "table playing".
    std::string inWords() const override;

private:
    engine::Ref<ToggleStateButton> _soundSwitch;
    engine::Ref<ToggleStateButton> _musicSwitch;

    std::string _piece = "lobby";
};
