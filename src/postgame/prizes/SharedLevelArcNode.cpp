#include "postgame/prizes/SharedLevelArcNode.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(SharedLevelArcNode, MonoStateMachine) {
    field("_levelText", &SharedLevelArcNode::_levelText).required();
    field("_pastShot", &SharedLevelArcNode::_pastShot).required();
    state<StateLoading>("StateLoading");
    state<StatePast>("StatePast");
    state<StatePresent>("StatePresent");
    state<StateFuture>("StateFuture");
}

void SharedLevelArcNode::WhenLevelsBeginAnew(Owner owner, std::function<void()> callback) {
    const auto tournament = [] { return Game::Me()->getInt("daily_level_event"); };
    Game::Me()->getRowSet("users")->onUpdate.listen(owner, [=, known = tournament()](const auto &) mutable {
        if (std::exchange(known, tournament()) != tournament())
            callback();
    });
}

void SharedLevelArcNode::started() {
    WhenLevelsBeginAnew(this, [this] { load(); });
    load();
}

void SharedLevelArcNode::load() {
    toState<StateLoading>();
    Game::Me()->dailyLevel([this](int level) { show(level); });
}

void SharedLevelArcNode::show(int dailyLevel) {
    const int index = int(object().parent()->siblingIndex());
    const int level = FirstLevelOfArc(dailyLevel) + index;
    _levelText->setText(std::to_string(level));
    _levelText->setColour(*Colour::parse(level > dailyLevel ? "cream" : "ink"));
    if (level < dailyLevel) {
        toState<StatePast>();
        _pastShot->transform().setScale(0.01f);
        scale(_pastShot, 1, 0.5f).ease(Ease::OutBack).delay(float(index + 1) * 0.25f);
    } else if (level == dailyLevel) {
        toState<StatePresent>();
    } else {
        toState<StateFuture>();
    }
}
