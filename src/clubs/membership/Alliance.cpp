/*
 * Reads a club's facts out of its rows at each call and keeps no copies, so an answer is as fresh
 * as the rows. Where a row or a whole set is missing, the result is an empty text, 0 or an empty
 * list.
 */
#include "clubs/membership/Alliance.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/value/Convert.h"
#include "events/schedule/EventSync.h"

using namespace engine;

std::string Alliance::name() const {
    return defaultRow() ? convert::toText(defaultRow()->nativeData()["name"]) : "";
}

std::string Alliance::description() const {
    return defaultRow() ? convert::toText(defaultRow()->nativeData()["description"]) : "";
}

std::shared_ptr<MarrowenRow> Alliance::personalRow() const {
    const auto rows = getRowSet("personal");
    return rows ? rows->find("") : nullptr;
}

std::string Alliance::passcode() const {
    return personalRow() ? convert::toText(personalRow()->nativeData()["passcode"]) : "";
}

std::string Alliance::descriptionPrivate() const {
    const std::string news = personalRow() ? convert::toText(personalRow()->nativeData()["description_private"]) : "";
    // A stored "0" counts as no news, just like a missing row.
    return news == "0" ? "" : news;
}

int Alliance::descriptionPrivateAuthor() const {
    return personalRow() ? personalRow()->getInt("description_private_author") : 0;
}

int Alliance::descriptionPrivateTimestamp() const {
    return personalRow() ? personalRow()->getInt("description_private_timestamp") : 0;
}

int Alliance::rank() const {
    if (const auto me = Game::Me())
        for (const auto &member : members())
            if (member->getString("userid") == me->id())
                return member->getInt("rank");
    return 0;
}

std::vector<std::shared_ptr<MarrowenRow>> Alliance::members() const {
    const auto rows = getRowSet("members");
    return rows ? rows->rows() : std::vector<std::shared_ptr<MarrowenRow>>();
}

int Alliance::eventCounter(const MarrowenRow &member, std::string_view column) {
    const auto event = EventSync::Current(EventType::ClubCollection);
    // With event 42 running, a row of schedule 41 with 7 draws gives 0, since those belong to the
    // earlier event.
    return event && event->schedulerId() == member.getInt("schedule_id") ? member.getInt(column) : 0;
}
