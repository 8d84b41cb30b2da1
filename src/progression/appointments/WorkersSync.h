#pragma once

#include "engine/object/Component.h"

class MarrowenObject;
class MarrowenRow;

// Questions about workers. A worker is a row of "workers" that is busy for a time with another row of the same player
// or club; that row names it in its column "worker".
class WorkersSync : public engine::Component {
    REGISTERED;

public:
    static bool IsBeingWorkedOn(const MarrowenRow &row);
    static std::shared_ptr<MarrowenRow> GetWorker(const MarrowenRow &row); // null without one
    static int EndTime(const MarrowenRow &row);                            // -1 without a worker
    static int TimeLeft(const MarrowenRow &row);
    // From 1 at the start of the work to 0 at its end; 0 without a worker.
    static float TimeLeftProgress(const MarrowenRow &row);
    // Without a target: of the player.
    static bool HasAvailableWorkerOfType(int typeId, const std::shared_ptr<MarrowenObject> &target = nullptr);
};
