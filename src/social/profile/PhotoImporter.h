#pragma once

#include "engine/base/Owner.h"

#include <functional>
#include <optional>
#include <string>

// The game's way to the phone's photo gallery, `engine::PhotoGallery`.
namespace PhotoImporter {

enum class Permission { Denied, Granted, ShouldAsk };
enum class PermissionType { Read, Write };

// Opens the picker if that is granted. The callback then gets the picked file, or nothing when none was picked.
Permission GetImageFromGallery(engine::Owner owner, std::function<void(std::optional<std::string>)> callback,
                               const std::string &title);
Permission GetPermission(int value); // of the picker
Permission RequestPermission(PermissionType type);

// Reads a PNG or JPEG file, turns it upright and scales it to that length of its shorter side, without holding up the
// game. The callback gets the bytes of a PNG file; none when the file is no picture, or more than ten times as long as
// it is wide.
void LoadImageAtPath(const std::string &path, int shorterSide, engine::Owner owner,
                     std::function<void(const std::string &png)> callback);

// The game's page in the phone's settings.
bool CanOpenSettings();
void OpenSettings();

} // namespace PhotoImporter
