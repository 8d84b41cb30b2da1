/*
 * Fills a tray with the targets of a track that lie within a range. `process` and `fillWith` build
 * the whole list, while `updateTargets` shifts the range by removing and adding cells at the ends.
 */
#include "progression/milestones/RewardMilestoneTray.h"

#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "engine/value/Convert.h"
#include "progression/milestones/RewardMilestones.h"
#include "ui/lists/MonoTray.h"

#include <climits>

using namespace engine;

REGISTER(RewardMilestoneTray, Component) {
    field("_tray", &RewardMilestoneTray::_tray).required();
    field("_minTarget", &RewardMilestoneTray::_minTarget);
    field("_maxTarget", &RewardMilestoneTray::_maxTarget);
}

// A plain value is the track's id itself; a map without "_reward_milestone" stands for id 0.
void RewardMilestoneTray::process(const Value &data) {
    if (!data.isMap())
        return fillWith(convert::toInt32(data));
    if (!data.map().has("_reward_milestone"))
        return fillWith(0);
    const TieInDataSource range(data.map());
    setClamp(range.getInt("_min_target"), range.getInt("_max_target", -1));
    fillWith(range.getInt("_reward_milestone"));
}

void RewardMilestoneTray::fillWith(int id) {
    _rm = std::make_shared<RewardMilestones>(id);
    fill();
}

void RewardMilestoneTray::fill() {
    if (!_rm)
        return;
    // The tray may call back after this component has gone, hence the check of `list`.
    _tray->fillWith(_rm->dataSourceClamped(_minTarget, _maxTarget), [list = Ref<RewardMilestoneTray>(this)] {
        if (list)
            list->afterFill();
    });
}

void RewardMilestoneTray::setClamp(int targetMin, int targetMax) {
    _minTarget = targetMin;
    _maxTarget = targetMax;
}

void RewardMilestoneTray::updateTargets(int targetMin, int targetMax) {
    // -1 means no upper limit, and as `INT_MAX` it compares like any other end.
    const int oldMin = _minTarget, oldMax = _maxTarget == -1 ? INT_MAX : _maxTarget;
    const int newMax = targetMax == -1 ? INT_MAX : targetMax;
    setClamp(targetMin, targetMax);
    if (!_rm)
        return;
    const auto rows = [this](int from, int to) {
        return from <= to ? _rm->dataSourceClamped(from, to) : MonoTray::DataSources();
    };
    // From 10..50 to 30..70, the rows of 10..29 leave the start and those of 51..70 are added
    // below. `min` and `max` keep this right for ranges that don't overlap.
    if (oldMin < targetMin)
        removeCells(rows(oldMin, std::min(oldMax, targetMin - 1)).size(), true);
    if (newMax < oldMax)
        removeCells(rows(std::max(oldMin, newMax + 1), oldMax).size(), false);
    // Counts up so that the new cells stand in order before the old ones.
    int place = 0;
    if (targetMin < oldMin)
        for (const TieInDataSource &row : rows(targetMin, std::min(newMax, oldMin - 1)))
            _tray->addChicklet(_tray->getTemplate(nullptr, false), place++, true, row);
    if (oldMax < newMax)
        _tray->fillWith(rows(std::max(targetMin, oldMax + 1), newMax));
}

void RewardMilestoneTray::removeCells(std::size_t count, bool fromTheStart) {
    // Ends early when the tray has fewer cells than rows were counted.
    for (const SceneObject &cells = _tray->cellParent(); count > 0 && cells.childCount() > 0; --count) {
        const MonoTray::Item cell = cells.child(fromTheStart ? 0 : cells.childCount() - 1);
        _tray->remove(cell);
        cell->destroy();
    }
}
