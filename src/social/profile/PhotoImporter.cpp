/*
 * Passes the gallery's picker and permission on to the game, and turns a picked file into a small
 * upright PNG. The two halves are separate calls: `GetImageFromGallery` yields a path, which the
 * caller then hands to `LoadImageAtPath`. There the slow work, `scaledPng`, runs on a worker, and
 * only the finished bytes come back on a frame. Problems with reading, decoding or proportions
 * reach the caller as empty bytes, not as an exception.
 */
#include "social/profile/PhotoImporter.h"

#include "contract/Profiles.h"
#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/device/Worker.h"
#include "engine/draw/PictureHeader.h"
#include "engine/draw/Resize.h"
#include "engine/services/PhotoGallery.h"

#include <algorithm>
#include <filesystem>

using namespace engine;

namespace {

constexpr int mostPixels = 64'000'000; // of a phone's camera

PhotoGallery &gallery() {
    return Service<PhotoGallery>::get();
}

// A phone stores a photo as its sensor saw it, and notes how it was held.
Pixels upright(const Pixels &stored, int orientation) {
    // Orientations 5 to 8 swap width and height. The flips are worked out in stored coordinates
    // first, and only then does x become the row and y the column. For orientation 6 and a stored
    // picture of 4 by 3, the pixel at (0, 0) gets toX 0 and toY 2, so it lands at index 0 * 3 + 2,
    // the top right corner of the 3 by 4 result.
    const bool swapsAxes = orientation >= 5;
    const bool flipsX = orientation == 2 || orientation == 3 || orientation == 7 || orientation == 8;
    const bool flipsY = orientation == 3 || orientation == 4 || orientation == 6 || orientation == 7;
    Pixels turned = stored;
    if (swapsAxes)
        std::swap(turned.width, turned.height);
    for (int y = 0; y < stored.height; ++y)
        for (int x = 0; x < stored.width; ++x) {
            const int toX = flipsX ? stored.width - 1 - x : x, toY = flipsY ? stored.height - 1 - y : y;
            const int to = swapsAxes ? toX * turned.width + toY : toY * turned.width + toX;
            std::copy_n(stored.bytes.begin() + (y * stored.width + x) * stored.channels, stored.channels,
                        turned.bytes.begin() + to * stored.channels);
        }
    return turned;
}

std::string scaledPng(const std::filesystem::path &path, int shorterSide) {
    std::string file;
    Pixels photo;
    try {
        file = Folder(path.parent_path()).read(path.filename().string()).value_or("");
        photo = Pixels::decode(file, mostPixels);
    } catch (const std::exception &) {
        return {};
    }
    const auto [shorter, longer] = std::minmax(photo.width, photo.height);
    // This must come before the scaling, which makes the longer side grow with the proportions.
    if (longer > shorter * AvatarSize::longestStrip)
        return {};
    // A photo of 4000 by 3000 with a shorter side of 300 becomes 400 by 300. Scaling before
    // turning leaves fewer pixels to move, and the shorter side stays the same length when the
    // axes swap. The orientation is read from the file's bytes, since the pixels don't carry it.
    const Pixels scaled = resize(photo, photo.width * shorterSide / shorter, photo.height * shorterSide / shorter);
    const auto png = upright(scaled, PictureHeader::read(file)->orientation).encodePng();
    return {png.begin(), png.end()};
}

} // namespace

PhotoImporter::Permission PhotoImporter::GetImageFromGallery(Owner owner,
                                                             std::function<void(std::optional<std::string>)> callback,
                                                             const std::string &title) {
    const auto picked = [callback = std::move(callback)](const std::string &path) {
        callback(path.empty() ? std::nullopt : std::optional(path));
    };
    return GetPermission(int(gallery().pick(title, std::move(owner), picked)));
}

PhotoImporter::Permission PhotoImporter::GetPermission(int value) {
    // Any value besides 0 and 1 means that the player has still to be asked.
    return value == 0 ? Permission::Denied : value == 1 ? Permission::Granted : Permission::ShouldAsk;
}

// The gallery has one permission for both.
PhotoImporter::Permission PhotoImporter::RequestPermission(PermissionType) {
    return GetPermission(int(gallery().askPermission()));
}

void PhotoImporter::LoadImageAtPath(const std::string &path, int shorterSide, Owner owner,
                                    std::function<void(const std::string &)> callback) {
    static Worker worker;
    // The lambda copies its arguments, because the caller's references may be gone when the worker
    // gets to it. `scaledPng` runs in the inner capture, so on the worker and before `nextFrame`
    // is called. The owner is checked only on that frame, as it may vanish during the work.
    worker.run([=] {
        nextFrame([owner, callback, png = scaledPng(path, shorterSide)] {
            if (owner.exists())
                callback(png);
        });
    });
    // Without a window the game's time runs ahead of the real one, and no frame can be late.
    if (!Window::isShown())
        worker.settle();
}

bool PhotoImporter::CanOpenSettings() {
    return gallery().canOpenSettings();
}

void PhotoImporter::OpenSettings() {
    gallery().openSettings();
}
