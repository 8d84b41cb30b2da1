#pragma once

#include "engine/services/Service.h"

#include <string>

namespace engine {

// The player's own pictures.
class PhotoGallery {
public:
    enum class Permission { Denied, Granted, ShouldAsk };

    virtual ~PhotoGallery() = default;

    // Opens the gallery when that is granted; the answer is then the file of the chosen picture, or empty.
    virtual Permission pick(const std::string &, Owner owner, std::function<void(std::string)> answer) {
        if (permission == Permission::Granted)
            answerLater(std::move(owner), std::move(answer), picture);
        return permission;
    }
    virtual Permission askPermission() { return permission = permission == Permission::ShouldAsk ? reply : permission; }
    virtual bool canOpenSettings() const { return false; }
    virtual void openSettings() {}

    // The stand-in's answers.
    Permission permission = Permission::Granted;
    Permission reply = Permission::Granted; // of the player who is asked
    std::string picture;
};

} // namespace engine
