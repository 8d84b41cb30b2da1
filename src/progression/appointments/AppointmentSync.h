#pragma once

#include "engine/object/Component.h"
#include "progression/timed/RowDeadline.h"

class MarrowenRowSet;

// Watches the player's appointments, and tells when the time of one is over. On the lobby's context.
class AppointmentSync : public engine::Component {
    REGISTERED;

public:
    using Row = std::shared_ptr<MarrowenRow>;

    void created() override;
    void destroyed() override;

    engine::Event<Row> onAppointmentReady; // not for one that was over before the watch began

private:
    class Appointment;

    void appointmentAdded(const Row &row);
    void onTick();
    void onBeforeDelete(Appointment &appointment);

    std::shared_ptr<TickingTimer> _t;
    std::shared_ptr<MarrowenRowSet> _rowSet;
    std::vector<std::shared_ptr<Appointment>> _appointments;
};
