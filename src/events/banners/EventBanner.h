#pragma once

#include "engine/draw/Image.h"

namespace engine {
class Text;
}

// The picture and title of one event, in the lobby or above its panel. Its owner has two, so that one can slide in
// while the other leaves. The template is "events/banner".
class EventBanner : public engine::Component {
    REGISTERED;

public:
    void showTitle(const std::string &title, const engine::Ref<engine::Material> &font);
    // Shows the fallback until the picture is there, and without one.
    void showPicture(const std::string &source, const engine::Ref<engine::Sprite> &fallback,
                     std::function<void()> shown = nullptr);
    void showComingSoon(bool comingSoonShown);
    void checkOrnaments(bool usingOrnament);

    engine::Ref<engine::Image> banner;
    engine::Ref<engine::SceneObject> bannerDim;

private:
    engine::Ref<engine::Text> eventTitle;
    engine::Ref<engine::Text> comingSoon;
    engine::Ref<engine::SceneObject> leftFillagree;
    engine::Ref<engine::SceneObject> rightFillagree;
};
