/*
 * Prepares one day of the scoring table: its heading, and a grid with a line for each entry of
 * "points". The row brings "currentDay" and "currentIndex" along, which decide what stands out.
 */
#include "clubs/rules/ChickletScoringInfo.h"

#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ChickletScoringInfo, MonoChicklet) {
    field("_gridOfScores", &ChickletScoringInfo::_gridOfScores).required();
}

TieInDataSource ChickletScoringInfo::process(TieInDataSource day) {
    const bool isToday = day.getInt("id") == day.getInt("currentDay");
    day.set("styleDayText", isToday);
    day.set("normalDayText", !isToday);
    // Only one of the two keys is set, matching the flags above.
    day.set(isToday ? "styleDay" : "day", LocalizationLoader::GetLocalized("Source.DAY_COUNT", {day.getInt("id")}));

    // Without this, processing the chicklet again would add the lines twice.
    _gridOfScores->clear();
    int index = 0;
    for (const Value &points : day.type()->getJsonList("points").list()) {
        const std::string text = LocalizationLoader::GetLocalized(
            "Source.CLUB_INFO_COMPLETIONS", {index + 1, Helpers::Grouped(reading::integer(points))});
        // Places count from 0 but are shown from 1: index 2 reads as the third completion.
        _gridOfScores->addDefaultChicklet(
            ValueMap{{"scoreText", text}, {"enableStyle", isToday && index == day.getInt("currentIndex")}});
        ++index;
    }
    return day;
}
