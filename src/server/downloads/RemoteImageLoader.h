#pragma once

#include "engine/draw/Image.h"

#include <functional>
#include <string>

// Pictures from the web: players' faces, event art. Each address is downloaded once, however many images wait for it,
// and the device may keep it. Only PNG and JPEG are taken, up to the pixels of 2048 x 2048; anything else counts as a
// failed download. A picture stays in memory while an Image has it or it is among the newest 64 MB: to show one again
// later, keep its address, not its sprite.
class RemoteImageLoader {
public:
    using Callback = std::function<void()>;
    // Who waits for a picture.
    using LoadListItem = std::function<void(const engine::Ref<engine::Sprite> &)>;
    class ImageLoadAssistant;           // has a header of its own
    static constexpr int Week = 604800; // in seconds

    // Whether a path is the web address of a picture.
    static bool IsAddress(std::string_view path);

    // After a failed download `onFailed` runs in place of the callback; the next request then tries again.
    static void LoadSprite(const std::string &address, LoadListItem callback, bool diskCache = false,
                           int diskCacheTTL = Week, Callback onFailed = nullptr);
    // `afterSet` runs when the image shows the picture or, without an image, when the picture is there; at once when
    // the path is no web address; never when the image was destroyed meanwhile.
    static void LoadImage(const engine::Ref<engine::Image> &image, const std::string &path, Callback afterSet = nullptr,
                          bool diskCache = false, int diskCacheTTL = Week, Callback onFailed = nullptr);
    // The same without an image.
    static void Preload(const std::string &path, Callback afterSet = nullptr, bool diskCache = false);
    // Says whether this device kept the picture less than so many seconds ago, and if so shows it as soon as it is
    // unpacked. The image may be none.
    static bool LoadFromDisk(const engine::Ref<engine::Image> &image, const std::string &url, int diskCacheTTL = Week);
};
