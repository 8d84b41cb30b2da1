/*
 * Puts a staged photo gallery in place of the phone's. setGallery turns the script's words into a
 * permission reply or a picture, writes that picture to the game's persistent folder and hands the
 * gallery over as the service. The picture is either drawn here pixel by pixel or a file that
 * holds no image at all.
 */
#include "tools/stage/services/Gallery.h"

#include "engine/device/Folder.h"
#include "engine/draw/Texture.h"
#include "engine/services/PhotoGallery.h"
#include "tools/stage/Words.h"

#include <glm/geometric.hpp>

using namespace engine;

namespace stage {

namespace {

// A sun over a dark plain.
std::string photo(glm::ivec2 size) {
    using Pixel = std::array<std::uint8_t, 4>;
    constexpr Pixel sky{244, 132, 95, 255}, sun{255, 232, 138, 255}, plain{109, 89, 122, 255};
    Pixels pixels{size.x, size.y, 4, {}};
    const glm::vec2 middle = glm::vec2(size) / 2.0f;
    const float radius = std::min(middle.x, middle.y) / 2;
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x) {
            const bool isSun = glm::distance(glm::vec2(x, y), middle) < radius;
            // The plain is tested first, so it covers the sun's lower edge: for 100 by 200 the
            // middle is (50, 100), the radius 25, and rows from 113 on are plain.
            const Pixel &pixel = float(y) > middle.y + radius / 2 ? plain : isSun ? sun : sky;
            pixels.bytes.insert(pixels.bytes.end(), pixel.begin(), pixel.end());
        }
    const auto png = pixels.encodePng();
    return {png.begin(), png.end()};
}

std::string fileWith(const std::string &content) {
    constexpr const char *name = "gallery/photo.png";
    Folder::persistent().write(name, content);
    return Folder::persistent().path(name);
}

class StagedGallery : public PhotoGallery {
public:
    bool canOpenSettings() const override { return true; }
    void openSettings() override { permission = Permission::Granted; } // where the player allows it
};

} // namespace

void setGallery(Words &words) {
    auto gallery = std::make_unique<StagedGallery>();
    gallery->permission = PhotoGallery::Permission::ShouldAsk;
    // A size is read only when none of the three words is there; "denied" and "cancelled" leave
    // the picture unset.
    if (words.take("denied"))
        gallery->reply = PhotoGallery::Permission::Denied;
    else if (words.take("broken"))
        gallery->picture = fileWith("no picture");
    else if (!words.take("cancelled"))
        gallery->picture = fileWith(photo(words.size()));
    Service<PhotoGallery>::use(std::move(gallery));
}

} // namespace stage
