/*
 * Checks the commands for timed appointments against the player's rows and the type table before
 * they go to the server, and answers questions about time and progress. A refused command returns
 * its code at once and raises no event. A sent one returns 1, and its answer comes later through
 * the matching static event. Rows are looked up again on each call, so the callers here hold only
 * ids.
 */
#include "progression/appointments/Appointments.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "server/commands/catalogue/EventCommands.h"

using namespace engine;

namespace {

constexpr int sent = 1;

Static<bool> ModalOpen;
Static<Appointments::Answered> set, completed, upgraded, cancelled;

std::shared_ptr<MarrowenRow> appointment(int id) {
    return (*Game::Me())["appointments"]->get({id});
}

// A missing type counts as not available, so callers may pass the result of a lookup unchecked.
bool isAvailable(const std::shared_ptr<TypeRow> &type) {
    return type && type->getMML("active")->canAfford();
}

// Captures the accessor, not the event, so the event is looked up when the answer arrives. Answers
// are passed on without a look at their success; listeners must check that themselves.
ServerRequest::Callback raising(Appointments::Answered &(*event)()) {
    return [event](const ServerRequest::Ref &answer) { event().raise(answer); };
}

} // namespace

// The order of the checks decides the code when several fail: a player who can't pay gets -2 even
// if the limit is reached too.
int Appointments::AppointmentSet(int typeId, int customDuration) {
    const auto type = TypeSelect::Select("appointments", typeId);
    if (!type)
        return -5;
    if (!type->getMML("scheduling_cost")->canAfford())
        return -2;
    // Counts the rows of this type whether their time is over or not, so a finished job holds its
    // place as long as its row exists. With a limit of 2, a second row already gives -3.
    if (int((*Game::Me())["appointments"]->where("type", "=", typeId)->count()) >= type->getInt("max_concurrent"))
        return -3;
    if (!isAvailable(type))
        return -5;
    ServerBase::AppointmentSet(typeId, customDuration, raising(onAppointmentSet));
    return sent;
}

int Appointments::AppointmentComplete(int appointmentId) {
    const auto row = appointment(appointmentId);
    if (!row)
        return -2;
    // The end itself is late enough: with an end time of 100, 99 is refused and 100 passes.
    if (ServerTime::get() < EndTime(*row))
        return -3;
    if (!isAvailable(row->type()))
        return -4;
    ServerBase::AppointmentComplete(appointmentId, raising(onAppointmentComplete));
    return sent;
}

int Appointments::AppointmentUpgrade(int appointmentId) {
    if (!UpgradeReady(appointmentId))
        return 0;
    ServerBase::AppointmentUpgrade(appointmentId, raising(onAppointmentUpgrade));
    return sent;
}

int Appointments::AppointmentCancel(int appointmentId) {
    if (!appointment(appointmentId))
        return -2;
    ServerBase::AppointmentCancel(appointmentId, raising(onAppointmentCancel));
    return sent;
}

Appointments::Answered &Appointments::onAppointmentSet() {
    return *set;
}
Appointments::Answered &Appointments::onAppointmentComplete() {
    return *completed;
}
Appointments::Answered &Appointments::onAppointmentUpgrade() {
    return *upgraded;
}
Appointments::Answered &Appointments::onAppointmentCancel() {
    return *cancelled;
}

bool Appointments::UpgradeReady(int appointmentId) {
    const auto row = appointment(appointmentId);
    const auto type = row ? row->type() : nullptr;
    // A missing row gives a null type, which fails the first test, so the row is not touched in
    // the second.
    if (!isAvailable(type) || row->getInt("level") >= type->getInt("max_level"))
        return false;
    const ValueList experience = type->getJsonList("upgrade_cost_self").list();
    // A list of one entry or none sets no experience per level; the upgrade then depends on its
    // cost alone.
    if (experience.size() <= 1)
        return type->getMML("upgrade_cost")->canAfford();
    // Levels count from 1 and the list from 0: level 2 reads entry 1. A level of 0, or one past
    // the list, is not ready.
    const int place = row->getInt("level") - 1;
    return place >= 0 && place < int(experience.size()) &&
           row->getInt("xp_amount") >= reading::integer(experience[place]);
}

int Appointments::TimeLeft(int id) {
    const auto row = appointment(id);
    return row ? std::max(0, EndTime(*row) - ServerTime::get()) : 0;
}

float Appointments::PercentProgress(int id) {
    const auto row = appointment(id);
    if (!row)
        return 0;
    const int duration = row->getInt("duration");
    // With 30 of 120 seconds left this is 1 - 0.25 = 0.75. The lower bound serves an appointment
    // that starts in the future, whose time left exceeds its duration. Without a duration it
    // counts as done, which also avoids dividing by zero.
    return duration > 0 ? std::max(0.f, 1 - float(TimeLeft(id)) / float(duration)) : 1;
}

int Appointments::EndTime(const MarrowenRow &appointment) {
    return appointment.getInt("start_time") + appointment.getInt("duration");
}

bool Appointments::IsModalOpen() {
    return *ModalOpen;
}

void Appointments::SetModalOpen(bool isOpen) {
    *ModalOpen = isOpen;
}
