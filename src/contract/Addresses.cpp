/*
 * Gives the address of the default picture and recognises images in the server's own folders.
 */
#include "contract/Addresses.h"

#include "contract/Requests.h"

#include <algorithm>
#include <cctype>

std::string Addresses::defaultPicture() {
    return "https://" + std::string(GameServer) + ServerPath::art + "avatar.png";
}

bool Addresses::isServersPicture(std::string_view image) {
    // A slash isn't plain, so "neighbours/a1.png" passes but "neighbours/a/b.png" doesn't.
    const auto isPlain = [](unsigned char sign) { return std::isalnum(sign) || sign == '-' || sign == '.'; };
    for (const std::string_view folder : {ServerPath::avatars, "neighbours/"})
        if (image.starts_with(folder))
            return std::ranges::all_of(image.substr(folder.size()), isPlain);
    return false;
}
