/*
 * Works out which worker is busy with a row and how long that will take. The time functions all go
 * through GetWorker(), which follows the id in the row's "worker" column, so a row without a
 * worker falls through to their default results.
 */
#include "progression/appointments/WorkersSync.h"

#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "engine/object/Register.h"

REGISTER(WorkersSync, engine::Component) {}

bool WorkersSync::IsBeingWorkedOn(const MarrowenRow &row) {
    return row.getInt("worker") > 0;
}

std::shared_ptr<MarrowenRow> WorkersSync::GetWorker(const MarrowenRow &row) {
    // Looked up in the object that owns the row, not in the current player, because the row may
    // belong to someone else.
    const auto workers = row.rowSet().marrowenObject().getRowSet("workers");
    return workers && IsBeingWorkedOn(row) ? workers->get({row.getInt("worker")}) : nullptr;
}

int WorkersSync::EndTime(const MarrowenRow &row) {
    const auto worker = GetWorker(row);
    return worker ? worker->getInt("work_start") + worker->getInt("duration") : -1;
}

int WorkersSync::TimeLeft(const MarrowenRow &row) {
    // Without a worker the end is -1, so the difference is negative and becomes 0.
    return std::max(0, EndTime(row) - ServerTime::Now());
}

float WorkersSync::TimeLeftProgress(const MarrowenRow &row) {
    const auto worker = GetWorker(row);
    const int duration = worker ? worker->getInt("duration") : 0;
    return duration > 0 ? float(TimeLeft(row)) / float(duration) : 0;
}

bool WorkersSync::HasAvailableWorkerOfType(int typeId, const std::shared_ptr<MarrowenObject> &target) {
    const auto workers = (target ? *target : *Game::Me()).getRowSet("workers");
    // A "work_start" of 0 marks a worker as free.
    return workers && workers->where("type", "=", typeId)->where("work_start", "=", 0)->count() > 0;
}
