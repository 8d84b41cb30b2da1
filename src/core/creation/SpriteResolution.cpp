/*
 * Shows an image the variant of a picture that suits the image's size on the screen.
 * `SetAvailableSprite` reads the tag at the end of the path; without a known one the sprite is
 * shown as it is. Otherwise a short-lived object waits for the end of the frame, measures the
 * image and asks each definition from the settings for a sprite, with the tag in the path replaced
 * by those the definition prefers.
 */
#include "core/creation/SpriteResolution.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/creation/Creation.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Routine.h"
#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"
#include "server/downloads/PictureWish.h"

#include <algorithm>
#include <limits>

using namespace engine;

namespace {

// The settings that matter here, as they were when the first picture was chosen.
struct Resolutions {
    std::vector<std::string> tags;
    std::vector<Helpers::SpriteResolution> definitions;
};
Static<std::optional<Resolutions>> resolutions;

constexpr float closestSize = -2; // as the least size: whatever comes closest
constexpr float noLimit = -1;     // as the largest size

const Resolutions &known() {
    if (!*resolutions) {
        resolutions->emplace();
        for (const Value &tag : Helpers::settingList("global_resolution_list").list())
            (*resolutions)->tags.push_back(convert::toText(tag));
        for (const Value &definition : Helpers::settingList(SettingId::SpriteResolutions).list())
            (*resolutions)->definitions.emplace_back(definition);
    }
    return **resolutions;
}

// Three or four letters, beginning with "_"; anything else is no tag.
std::string tagOf(std::string_view path) {
    // In the text of a list the closing quote and bracket hide the tag: ["puzzles","star_hd"] must
    // lose both before its last four letters are "r_hd", which gives "_hd".
    if (path.size() > 6 && path.starts_with('['))
        path.remove_suffix(2);
    if (path.size() <= 4)
        return {};
    std::string_view tag = path.substr(path.size() - 4);
    if (!tag.starts_with('_'))
        tag.remove_prefix(1);
    // For "shared/logo" this is "ogo", not an empty text, so the caller still has to look it up
    // among the known tags.
    return std::string(tag);
}

// Replaces the tag wherever it occurs, so "ui_hd/star_hd" becomes "ui_sd/star_sd". The search goes
// on behind the inserted text and so ends even if that contains the tag. The tag must not be
// empty.
std::string replaced(std::string path, const std::string &tag, const std::string &by) {
    for (std::size_t at = 0; (at = path.find(tag, at)) != std::string::npos; at += by.size())
        path.replace(at, tag.size(), by);
    return path;
}

} // namespace

namespace Helpers {

// Waits for the layout, chooses, and goes.
class ResolutionMono : public Component {
    REGISTERED;

public:
    Routine getSpriteAfterFrame(std::string path, std::string tag, PictureWish wish, bool setNativeSize) {
        co_await endOfFrame();
        if (const Ref<Sprite> sprite = wish.holds() ? choose(path, tag, *wish.image()) : nullptr) {
            wish.image()->setSprite(sprite);
            if (setNativeSize)
                wish.image()->setNativeSize();
        }
        // The helper object goes whether or not a sprite was found; without one the image keeps
        // what it shows.
        object().destroy();
    }

private:
    // Of several definitions that know one, the last counts.
    static Ref<Sprite> choose(const std::string &path, const std::string &tag, const Image &image) {
        const auto corners = image.object().transform().worldCorners();
        const glm::vec3 size = corners[2] - corners[0];
        // The smaller side decides: an image 300 wide and 120 high is measured by its height, 120.
        // A square goes by height too.
        const bool byHeight = size.y <= size.x;
        Ref<Sprite> chosen;
        for (const SpriteResolution &definition : known().definitions)
            if (const Ref<Sprite> sprite = definition.getSprite(path, tag, std::min(size.x, size.y), byHeight))
                chosen = sprite;
        return chosen ? chosen : SharedSprite(path);
    }
};

REGISTER(ResolutionMono, Component) {}

SpriteResolution::SpriteResolution(const Value &definition)
    : _least(convert::toFloat(definition["range"][0])), _most(convert::toFloat(definition["range"][1])) {
    for (const Value &tag : definition["resolutionTags"].list())
        _tagPriority.push_back(convert::toText(tag));
    // With infinity the comparison in `getSprite` needs no special case: the range 200 to -1 takes
    // every size from 200 up.
    if (_most == noLimit)
        _most = std::numeric_limits<float>::infinity();
}

Ref<Sprite> SpriteResolution::getSprite(const std::string &path, const std::string &tag, float size,
                                        bool byHeight) const {
    // A tag that ends in a digit goes on to the range below, where a least size of -2 shuts out no
    // image.
    if (_least == closestSize && !std::isdigit(static_cast<unsigned char>(tag.back())))
        return closest(path, tag, size, byHeight);
    // Both ends belong to the range. At size 100, the ranges 0 to 100 and 100 to 200 both apply,
    // and `choose` takes the later definition that has a sprite.
    if (size < _least || size > _most)
        return nullptr;
    for (const std::string &variant : _tagPriority)
        if (const Ref<Sprite> sprite = SharedSprite(replaced(path, tag, variant)))
            return sprite;
    return nullptr;
}

Ref<Sprite> SpriteResolution::closest(const std::string &path, const std::string &tag, float size,
                                      bool byHeight) const {
    Ref<Sprite> best;
    float least = std::numeric_limits<float>::infinity();
    for (const std::string &variant : _tagPriority)
        if (const Ref<Sprite> sprite = SharedSprite(replaced(path, tag, variant))) {
            const float difference = std::abs((byHeight ? sprite->size.y : sprite->size.x) - size);
            // On a tie the earlier tag stays: for size 120, heights of 100 and 140 are equally far
            // away.
            if (difference < least) {
                least = difference;
                best = sprite;
            }
        }
    return best;
}

void SetAvailableSprite(const Value &source, const Ref<Image> &image, std::function<void()> callback,
                        bool setNativeSize) {
    const std::string tag = tagOf(source.text());
    if (tag.empty() || std::ranges::find(known().tags, tag) == known().tags.end())
        return ShowSprite(image, source, setNativeSize, std::move(callback));
    const auto chooser = SceneObject::make("spriteResolution")->add<ResolutionMono>();
    chooser->run(chooser->getSpriteAfterFrame(std::string(source.text()), tag, PictureWish(image), setNativeSize));
    if (callback)
        callback();
}

} // namespace Helpers
