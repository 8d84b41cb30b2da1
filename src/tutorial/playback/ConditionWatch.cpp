/*
 * Tests a condition once and, if it doesn't hold yet, tests it again at each progress event until
 * it does.
 */
#include "tutorial/playback/ConditionWatch.h"

#include "data/markup/MarrowenMLNode.h"

void ConditionWatch::start(std::string_view condition, engine::Owner owner, std::function<void()> onMet) {
    // A watch holds one condition at a time, so a new start drops the one before.
    stop();
    const auto made = MarrowenML::Make(engine::Value(condition));
    if (made->canAfford())
        return onMet();
    _condition = made;
    _condition->activateEvents(0);
    _progress = _condition->onProgress.add(owner, [this, onMet = std::move(onMet)](const MarrowenML::ML &) {
        if (!_condition->canAfford())
            return;
        stop();
        onMet();
    });
}

void ConditionWatch::stop() {
    _progress = {};
    if (const auto condition = std::exchange(_condition, nullptr))
        condition->dispose();
}
