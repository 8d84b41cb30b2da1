// The player's timed jobs, and the alarms that the client raises by the clock.
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Condition.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

// The id is looked up among the player's own rows, so that another player's id finds nothing.
Row &ownAppointment(const Command &command) {
    Row &own = command.row("appointments", command.text("appointmentId"));
    Command::require(own.exists(), "no such appointment");
    return own;
}

// Completing and upgrading ask again, not just setting. An appointment whose type is no longer
// available can still be cancelled, as that doesn't come through here.
Value availableType(const Command &command, std::int64_t id) {
    const Value type = command.tables.rows("appointments")[std::to_string(id)];
    Command::require(type.isMap() && Condition(type["active"]).isMet(command), "not available");
    return type;
}

// The player may choose a longer time than the table's, never a shorter one.
void setAppointment(Command &command) {
    constexpr std::int64_t longest = 366 * secondsOfDay;
    const std::int64_t typeId = command.number("typeId");
    const Value type = availableType(command, typeId);
    Command::require(command.number("custom_duration") <= longest, "too long");
    // One that is over but not yet completed still counts, because its row stays until then.
    const auto running = std::ranges::count(command.rows.all("user", command.player, "appointments"), typeId,
                                            [](const Row *own) { return own->number("type"); });
    Command::require(running < type["max_concurrent"].integer(), "too many");
    command.charge(readAmounts(type["scheduling_cost"]));
    // No id comes twice, so that a late command can't reach a newer appointment.
    const std::int64_t id = command.secret("appointments").add("last_id", 1).number("last_id");
    // With 3600 in the table, a wish for 60 gives 3600 and a wish for 7200 gives 7200. The level
    // starts at 1, which the upgrade relies on to find its entry.
    command.row("appointments", std::to_string(id))
        .set("type", typeId)
        .set("start_time", command.now)
        .set("duration", std::max(type["duration"].integer(), command.number("custom_duration")))
        .set("level", 1)
        .set("xp_amount", 0);
}

void completeAppointment(Command &command) {
    Row &own = ownAppointment(command);
    const Value type = availableType(command, own.number("type"));
    // Started at 1000 for 60 seconds, it can be completed from 1060 on.
    Command::require(own.number("start_time") + own.number("duration") <= command.now, "too early");
    // The payout depends on the level, so it is read before the row goes. Once the row is gone, a
    // second request finds no appointment and pays nothing.
    command.pay(readAmounts(type["payout"], int(own.number("level"))));
    command.rows.remove(own);
}

// For the appointment's own experience where the table has a list of that, else for the price.
void upgradeAppointment(Command &command) {
    Row &own = ownAppointment(command);
    const Value type = availableType(command, own.number("type"));
    Command::require(own.number("level") < type["max_level"].integer(), "at its highest level");
    const Value cell = type["upgrade_cost_self"];
    // The cell may hold the list as JSON text or as a value already decoded.
    const Value experience = cell.isText() ? engine::json::decode(cell.text()) : cell;
    // A list of one entry, or none, means that the price applies.
    if (experience.list().size() > 1) {
        // Level 1 reads entry 0, the cost of reaching level 2. Where the list has no number for
        // the level, the upgrade is refused.
        const Value needed = experience[std::size_t(own.number("level") - 1)];
        Command::require(needed.isNumber() && own.number("xp_amount") >= needed.integer(), "not affordable");
        // Experience beyond the need stays for the next level.
        own.add("xp_amount", -needed.integer());
    } else {
        command.charge(readAmounts(type["upgrade_cost"]));
    }
    own.add("level", 1);
}

void noteAlarm(Command &command) {
    const Value alarm = command.offer("content_alarms", "contentAlarmType");
    Command::require(alarm["active"].integer() != 0 && Condition(alarm["ml"]).isMet(command), "not reached");
    command.personal().set("last_content_alarm", command.now);
}

} // namespace

// Cancelling removes the row and gives nothing back of the scheduling cost.
static const Handlers handlers{
    {"AppointmentSet", setAppointment},
    {"AppointmentComplete", completeAppointment},
    {"AppointmentUpgrade", upgradeAppointment},
    {"AppointmentCancel", [](Command &command) { command.rows.remove(ownAppointment(command)); }},
    {"ContentAlarm", noteAlarm},
};

} // namespace gameserver
