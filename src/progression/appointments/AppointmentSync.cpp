/*
 * Keeps a deadline watch for each of the player's appointment rows and raises onAppointmentReady
 * when one reports that it is ready. created() makes one timer for all the watches, wraps the rows
 * that are already there and then listens for new ones. Each tick is passed on to the watches, and
 * a watch whose row is about to go is dropped by onBeforeDelete().
 */
#include "progression/appointments/AppointmentSync.h"

#include "core/contexts/Game.h"
#include "core/time/TickingTimer.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "progression/appointments/Appointments.h"

class AppointmentSync::Appointment : public RowDeadline {
public:
    Appointment(AppointmentSync &owner, const Row &row)
        : RowDeadline(row, &owner, [this] { _appointmentSync->onBeforeDelete(*this); }), _appointmentSync(&owner) {}

    int endTime() const override { return Appointments::EndTime(*_row); }

private:
    void announceReady() override { _appointmentSync->onAppointmentReady.raise(_row); }

    engine::Ref<AppointmentSync> _appointmentSync;
};

REGISTER(AppointmentSync, engine::Component) {}

void AppointmentSync::created() {
    _t = RowDeadline::MakeTimer(this, [this] { onTick(); });
    _rowSet = (*Game::Me())["appointments"];
    for (const Row &row : *_rowSet)
        appointmentAdded(row);
    listen(_rowSet->onAdd, [this](const Row &row) { appointmentAdded(row); });
}

void AppointmentSync::destroyed() {
    if (_t)
        _t->dispose();
    // The list is emptied first, so that nothing called while the watches are disposed finds them
    // in it.
    for (const auto &appointment : std::exchange(_appointments, {}))
        appointment->dispose();
}

void AppointmentSync::appointmentAdded(const Row &row) {
    _appointments.emplace_back(std::make_shared<Appointment>(*this, row))->detectState();
}

void AppointmentSync::onTick() {
    for (const auto &appointment : std::vector(_appointments)) // a listener may add or delete rows
        appointment->onTick();
}

void AppointmentSync::onBeforeDelete(Appointment &appointment) {
    // Must come before the erase, which may release the last owner of the watch and leave the
    // reference dangling.
    appointment.dispose();
    std::erase_if(_appointments, [&](const auto &watched) { return watched.get() == &appointment; });
}
