#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/object/Component.h"

#include <vector>

// Gives an object sounds without code: when it appears, when its button is tapped or its toggle turned on, and when it
// goes.
//
//     <SoundComponent>
//         <clickSound><SoundEventData clips="Generic/coins1, Generic/coins2" volumes="1, 0.8"/></clickSound>
//     </SoundComponent>
class SoundComponent : public engine::Component {
    REGISTERED;

public:
    // Some clips, of which one is played at random.
    class SoundEventData : public engine::Registered {
        REGISTERED;

    public:
        bool isWanted() const { return required && !clips.empty(); }
        void play() const;

    private:
        std::vector<engine::Ref<engine::AudioClip>> clips;
        std::vector<float> volumes; // one for each clip; 1 for those beyond
        bool required = true;       // false switches it off
    };

    void created() override;
    void started() override;
    void destroyed() override;

private:
    SoundEventData startSound;
    SoundEventData clickSound;
    SoundEventData destroySound;
};
