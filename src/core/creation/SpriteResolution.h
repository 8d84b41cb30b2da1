#pragma once

#include "engine/draw/Image.h"
#include "engine/value/Value.h"

#include <functional>
#include <string>
#include <vector>

// Pictures that exist in several sizes, told apart by the ending of their path, such as "_hd". Which size fits an image
// is known only when the layout has given the image its place.
namespace Helpers {

// Which endings are good for images of which size, in pixels. From the game's settings.
class SpriteResolution {
public:
    explicit SpriteResolution(const engine::Value &definition);

    // The size is that of the image's smaller side. None when this definition doesn't concern it.
    engine::Ref<engine::Sprite> getSprite(const std::string &path, const std::string &tag, float size,
                                          bool byHeight) const;

private:
    engine::Ref<engine::Sprite> closest(const std::string &path, const std::string &tag, float size,
                                        bool byHeight) const;

    std::vector<std::string> _tagPriority;
    float _least;
    float _most;
};

// Shows the sprite, or the variant that fits best, one frame later; the callback doesn't wait for that frame.
void SetAvailableSprite(const engine::Value &source, const engine::Ref<engine::Image> &image,
                        std::function<void()> callback, bool setNativeSize = false);

// Shows exactly this sprite.
void ShowSprite(const engine::Ref<engine::Image> &image, const engine::Value &source, bool setNativeSize,
                std::function<void()> callback);

} // namespace Helpers
