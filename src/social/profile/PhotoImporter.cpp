#include "social/profile/PhotoImporter.h"

#include "engine/device/Folder.h"
#include "engine/device/Window.h"
#include "engine/device/Worker.h"
#include "engine/draw/Resize.h"
#include "engine/services/PhotoGallery.h"

#include <filesystem>

using namespace engine;

namespace {

constexpr int mostPixels = 64'000'000; // of a phone's camera
constexpr int longestStrip = 10;       // times the shorter side

PhotoGallery &gallery() {
    return Service<PhotoGallery>::get();
}

std::string scaledPng(const std::filesystem::path &path, int shorterSide) {
    Pixels photo;
    try {
        photo = Pixels::decode(Folder(path.parent_path()).read(path.filename().string()).value_or(""), mostPixels);
    } catch (const std::exception &) {
        return {};
    }
    const auto [shorter, longer] = std::minmax(photo.width, photo.height);
    if (longer > shorter * longestStrip)
        return {};
    const auto png =
        resize(photo, photo.width * shorterSide / shorter, photo.height * shorterSide / shorter).encodePng();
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
    return value == 0 ? Permission::Denied : value == 1 ? Permission::Granted : Permission::ShouldAsk;
}

// The gallery has one permission for both.
PhotoImporter::Permission PhotoImporter::RequestPermission(PermissionType) {
    return GetPermission(int(gallery().askPermission()));
}

void PhotoImporter::LoadImageAtPath(const std::string &path, int shorterSide, Owner owner,
                                    std::function<void(const std::string &)> callback) {
    static Worker worker;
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
