#pragma once

#include "server/requests/ServerRequest.h"

class MarrowenRow;

// The player's timed jobs: one is set from a row of the table "appointments", runs for its duration, and can then be
// completed. Each command is checked here first, and sent only when the result is 1; its answer comes by the event of
// the same name.
class Appointments {
public:
    using Answered = engine::Event<ServerRequest::Ref>;

    // -2: too dear, -3: the player has as many as are allowed, -5: not available.
    static int AppointmentSet(int typeId, int customDuration);
    // -2: no such appointment, -3: not over yet, -4: not available.
    static int AppointmentComplete(int appointmentId);
    // 0: not ready.
    static int AppointmentUpgrade(int appointmentId);
    // -2: no such appointment.
    static int AppointmentCancel(int appointmentId);
    static Answered &onAppointmentSet();
    static Answered &onAppointmentComplete();
    static Answered &onAppointmentUpgrade();
    static Answered &onAppointmentCancel();

    // False and 0 for an appointment that the player doesn't have.
    static bool UpgradeReady(int appointmentId);
    static int TimeLeft(int id);
    static float PercentProgress(int id); // 0 to 1
    static int EndTime(const MarrowenRow &appointment);
    // Always five zeros.
    static std::vector<int> TimeLeftByType(int) { return std::vector<int>(5); }
    static std::vector<float> PercentProgressByType(int) { return std::vector<float>(5); }

    static bool IsModalOpen();
    static void SetModalOpen(bool isOpen);
};
