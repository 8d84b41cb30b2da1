/*
 * Compares the metrics of the player's first test with the values in the personal row, and sends
 * the server those that differ. `started` makes `onMeChanged` run after each load of the player,
 * and a different id there replaces the `Tracker`. A tracker with a valid test scans at once, then
 * by timer.
 */
#include "platform/analytics/BucketTestingSync.h"

#include "core/contexts/Game.h"
#include "core/time/TickingTimer.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "platform/analytics/BucketTesting.h"
#include "server/commands/catalogue/SessionCommands.h"

using namespace engine;

namespace {

constexpr float secondsBetweenScans = 30;

// The metrics of one player. Its timer and its command end with it.
class Tracker : public std::enable_shared_from_this<Tracker> {
public:
    const std::shared_ptr<User> me = Game::Me();

    // Stands apart from the constructor because the link behind `enable_shared_from_this` exists
    // only once a `shared_ptr` owns the object.
    void begin() {
        const auto [test, bucket] = BucketTesting::FirstJoin();
        const auto metrics = TypeSelect::Select("bucket_test_metrics");
        if (test <= 0 || bucket <= 0 || !metrics || !TypeSelect::Select("bucket_test_buckets", bucket))
            return;
        for (const auto &row : metrics->where("bucket_test", "=", test)->rows())
            _metrics.push_back({row->id(), row->getString("type") == "Goal" ? MetricType::Goal : MetricType::Progress,
                                row->getMML("ml")});
        scan();
        TickingTimer::Make(this, secondsBetweenScans, [this] { scan(); });
    }

private:
    enum class MetricType { Progress, Goal };
    struct Metric {
        int id;
        MetricType type;
        MarrowenML::Node ml;

        // A goal is held as a flag, where 1 means reached: reached with 0 held differs, reached
        // with 1 held doesn't. Progress is compared as an exact number.
        bool differsFrom(double held) const {
            return type == MetricType::Goal ? ml->canAfford() != (held == 1) : ml->progress() != held;
        }
    };

    void scan() {
        if (_busy)
            return;
        std::vector<std::string> changed;
        // The position in the list picks the field, so the order of the rows matters. The second
        // metric, with id 40, is compared with `bt_m1` and sent as "1.40".
        for (std::size_t i = 0; i < _metrics.size(); ++i)
            if (_metrics[i].differsFrom(me->personal()->getDouble("bt_m" + std::to_string(i))))
                changed.push_back(std::to_string(i) + "." + std::to_string(_metrics[i].id));
        if (changed.empty())
            return;
        _busy = true;
        // Any answer clears the flag, failed or not. Whatever still differs is sent again by a
        // later scan.
        ServerBase::BucketTestingUpdate(changed, {this, [this](const auto &) { _busy = false; }});
    }

    std::vector<Metric> _metrics;
    bool _busy = false; // an update is on its way
};

Static<std::shared_ptr<Tracker>> current;

void onMeChanged() {
    if (*current && (*current)->me->id() == Game::Me()->id())
        return;
    *current = std::make_shared<Tracker>();
    (*current)->begin();
}

} // namespace

REGISTER(BucketTestingSync, Component) {}

void BucketTestingSync::started() {
    // `onMeChanged` fills `current`, so a component that starts later doesn't subscribe a second
    // time.
    if (!*current)
        ServerBase::OnAfterGetMe().listen(nobody, onMeChanged);
    onMeChanged();
}
