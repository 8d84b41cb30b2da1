/*
 * Completes a product's picture address for the cell, and opens the product's link on a tap.
 */
#include "platform/settings/ChickletMoreGames.h"

#include "core/config/Config.h"
#include "core/device/DeviceActions.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletMoreGames, MonoChicklet) {
    method("tapOpen", &ChickletMoreGames::tapOpen);
}

// The server names pictures without its own address, which it doesn't know.
TieInDataSource ChickletMoreGames::process(TieInDataSource product) {
    product.set("pictureAddress", Config::ArtFolder() + product.getPlain("picture").text());
    return product;
}

void ChickletMoreGames::tapOpen() {
    // Another scheme, or an empty link, makes the tap do nothing.
    if (const std::string link = lastDataSource()->getPlain("link").text(); link.starts_with("https://"))
        Helpers::OpenUrl(link, "Vostrand Games");
}
