/*
 * Lays out the tiers of a global goal from the tables, then asks the server for the summed score
 * and shows it as a number and a bar. The tiers come first because they set _maxScore, the score
 * of a full bar, which the answer is divided by. Without tiers, or with a top tier at zero or
 * below, there are no marks and the bar stays as it is, but the number is still shown.
 */
#include "events/collections/SharedGlobalCollectionEvent.h"

#include "contract/EventType.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/lists/MonoTray.h"

using namespace engine;
using Self = SharedGlobalCollectionEvent;

REGISTER(SharedGlobalCollectionEvent, EventPanel) {
    field("_progressbarFrame", &Self::_progressbarFrame).required();
    field("_progressTray", &Self::_progressTray).required();
    field("_rewardsTray", &Self::_rewardsTray).required();
    field("_fillbar", &Self::_fillbar).required();
    field("_currentScore", &Self::_currentScore).required();
}

// The lowest first. They are those of one type, whichever the panel's event has.
static MonoTray::TypeRows tiersOfGlobalGoal() {
    const auto type = TypeSelect::Select("events", EventType::GlobalGoal);
    const auto tiers = TypeSelect::Select("tiered_rewards");
    return type && tiers ? tiers->where("group_id", "=", type->getInt("reward_id"))->rows() : MonoTray::TypeRows();
}

void Self::showEvent() {
    setTierPlacements();
    ServerBase::SumGlobalEventDelta(
        _eve->type()->id(), {this, [this](const ServerRequest::Ref &request) { progressBarDisplay(*request); }});
}

void Self::setTierPlacements() {
    const MonoTray::TypeRows tiers = tiersOfGlobalGoal();
    // Relies on the rows' order: the last one is taken as the top tier.
    _maxScore = tiers.empty() ? 0 : double(tiers.back()->getInt64("cohort_min"));
    if (_maxScore <= 0)
        return;
    for (const auto &tier : tiers) {
        // A mark gets its own threshold and the top one. lastChicklet is 1 for the lowest tier and
        // 0 for the others.
        const Object mark = _progressTray->addDefaultChicklet(ValueMap{{"maxRequired", tier->getInt64("cohort_min")},
                                                                       {"maxScore", _maxScore},
                                                                       {"lastChicklet", int(tier == tiers.front())}});
        Transform &reward =
            _rewardsTray->addDefaultChicklet(ValueMap{{"payout", tier->getString("payout")}})->transform();
        // The reward keeps its own height and takes over just the x of its mark, so that it lines
        // up with it.
        glm::vec3 place = reward.worldPosition();
        place.x = mark->transform().worldPosition().x;
        reward.setWorldPosition(place);
        mark->setParent(_progressbarFrame);
        mark->toBack(); // where two overlap, the lower tier lies in front
    }
}

void Self::progressBarDisplay(const ServerRequest &request) {
    const Value sum = request.parsed()["globalScore"];
    if (sum.isNone())
        return;
    const std::int64_t score = Helpers::ToInt64(sum);
    // With a top tier of 1000, a sum of 250 fills a quarter; 1500 is capped at 1.0, while the text
    // still says the full sum.
    if (_maxScore > 0)
        fill(_fillbar, float(std::min(double(score) / _maxScore, 1.0)), 0.5f);
    _currentScore->setText(Helpers::Grouped(score));
}
