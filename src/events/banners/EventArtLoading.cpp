/*
 * Asks for the pictures of the known events as soon as the component starts. An event leads to the
 * picture columns of its theme and, if it is a collection, to the sprites of its items; both ways
 * end in `preload`, which passes over empty cells.
 */
#include "events/banners/EventArtLoading.h"

#include "core/time/ServerTime.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "events/banners/EventLook.h"
#include "server/downloads/RemoteImageLoader.h"

using namespace engine;

REGISTER(EventArtLoading, Component) {}

namespace {

void preload(const TypeRow &row, std::string_view column) {
    if (const std::string source = row.getString(column); !source.empty())
        RemoteImageLoader::Preload(source, nullptr, true);
}

void preloadItems(std::string_view tableName, std::string_view column, int collection) {
    if (const auto table = TypeSelect::Select(tableName))
        for (const auto &item : table->where(column, "=", collection)->rows())
            preload(*item, "sprite");
}

void preloadEvent(const EventSync::Event &event) {
    if (event.theme() > 0) {
        const auto theme = TypeSelect::Select("event_themes", event.theme());
        // With a start at 1000 and a promo time of 200, pictures are fetched until 1300. Returning
        // here skips the club items below as well.
        if (!theme || event.startTime() + 1.5 * event.type()->getInt("promo_time") < ServerTime::Now())
            return;
        for (const char *column : {"banner", "promo_banner", "promo_image", "background"})
            preload(*theme, column);
        if (event.isPlayersCollection())
            preloadItems("collection_items", "collection_id", event.subType());
    }
    // Stands outside the theme's block, so a club collection without a theme still gets its items.
    if (event.type()->id() == EventType::ClubCollection)
        preloadItems("club_collection_items", "collection", event.subType());
}

} // namespace

void EventArtLoading::started() {
    // `preloadEvent` uses the type unchecked, so events without one must be left out here.
    for (const auto &event : EventLook::KnownEvents())
        if (event->type())
            preloadEvent(*event);
}
