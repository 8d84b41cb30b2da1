#pragma once

#include "engine/draw/Image.h"
#include "engine/object/Waiting.h"

#include <string>

class ImageFullscreener;

// What lies behind the cards: an evening sky with drifting clouds, or else the picture of the player's lobby style.
// Either turns red in a stampede. Lives as long as the scene.
class SharedBackground : public engine::Component {
    REGISTERED;

public:
    // From a template such as "shared/sharedBackground"; null when there is none.
    static engine::Ref<SharedBackground> Make(const std::string &background);

    virtual engine::Ref<SharedBackground> make();
    virtual void stampedeBegin();

    void started() override;

private:
    void loadPicture(const std::string &source);
    void endWait(bool hasPicture);
    void showSky(bool shown);
    void showLoader(bool shown);
    void resetCloudAnimation();

    // A template may leave out any of them.
    engine::Ref<engine::Image> _background; // receives the picture
    engine::Ref<engine::Image> _redSky;
    engine::Ref<engine::Image> _blueSky;
    engine::Ref<engine::SceneObject> _clouds; // a strip that repeats after the width of a screen
    engine::Ref<engine::Image> _loader;       // covers the game while the picture is on its way
    engine::Ref<ImageFullscreener> _fullscreener;

    engine::Delay _givingUp;
    bool _isStampede = false;
};
