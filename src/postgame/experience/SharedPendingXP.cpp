/*
 * Lets a bubble drift over the lobby until a tap, its own timer or a call from outside collects
 * it. Each frame first adapts its visibility to what lies in front, then counts down, then moves
 * it. `_tapped` ends the countdown and the drifting for good, and the flight that follows ends
 * with the callback.
 */
#include "postgame/experience/SharedPendingXP.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "social/lobby/MainState.h"
#include "ui/animation/ABAnimation.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"

#include <glm/common.hpp>

using namespace engine;

REGISTER(SharedPendingXP, Component) {
    field("_container", &SharedPendingXP::_container).required();
    method("tapMe", &SharedPendingXP::tapMe);
}

Ref<SharedPendingXP> SharedPendingXP::Make(std::function<void()> callback) {
    const auto bubble =
        Helpers::create("shared/sharedPendingXP", {}, CanvasManager::GetLayer(CanvasManager::Layer::TopMost))
            ->component<SharedPendingXP>();
    bubble->_callback = std::move(callback);
    bubble->setAdrift();
    return bubble;
}

void SharedPendingXP::setAdrift() {
    object().component<TieInDispatcher>()->dispatch(TypeSelect::Select("currencies", Currency::Experience));
    spin(_container, 360, float(Helpers::Random(3, 5))).ease(Ease::Linear).loops(-1);
    // Drawn in tenths, so 134 gives 13.4 seconds. Whole seconds would make many bubbles of one
    // batch leave at the same moment.
    _secondsLeft = Helpers::Random(120, 170) / 10.0;
    _force.x = float(Helpers::Random(-5, 5));
    _force.y = float(Helpers::Random(-5, 5));
    object().setActive(false);
    after(0.25f, this, [this] { object().setActive(true); });
}

void SharedPendingXP::update() {
    // Comes before the test of `_tapped`, so that a bubble already on its way also fades under a
    // page and stops taking taps.
    keepOutOfTheWay();
    if (_tapped)
        return;
    const auto lobby = Game::Context<MainState>();
    // The time stands still while the lobby has yet to explain the bubbles, or they might be gone
    // before that.
    if (!lobby || !lobby->willExplainBubbles())
        _secondsLeft -= Time::frame();
    if (_secondsLeft <= 0)
        return tapMe();
    // The number of sixtieths in this frame: 1 at 60 frames a second, 2 at 30. Used as a factor
    // for the way and as an exponent for the slowing, it keeps the drift nearly independent of the
    // frame rate.
    const float steps = float(Time::frame()) * 60;
    Transform &place = object().transform();
    constexpr float abovePlay = 310; // many of them would cover that button
    // Positions count from the middle of the parent. In a room of 1000 by 2000 a bubble of 100 by
    // 100 stays within 400 to either side, below 900 and above 310 - 1000 = -690. The force isn't
    // turned at an edge, so the bubble rests or slides there.
    const glm::vec2 room = object().parent()->transform().rect().size(), reach = room / 2.0f - place.sizeDelta();
    const glm::vec2 lowest(-reach.x, abovePlay - room.y / 2);
    place.setAnchoredPosition(glm::clamp(place.anchoredPosition() + _force * steps, lowest, reach));
    _force *= std::pow(0.99f, steps);
}

bool SharedPendingXP::isSeen() const {
    const auto lobby = Game::Context<MainState>();
    return !lobby || lobby->isLobbyInFront();
}

// It lies above everything, and would hide what a page or a dialog has to say.
void SharedPendingXP::keepOutOfTheWay() {
    constexpr float fadeSeconds = 0.2f;
    const auto group = object().component<CanvasGroup>();
    const float step = float(Time::frame()) / fadeSeconds;
    group->setAlpha(std::clamp(group->alpha() + (isSeen() ? step : -step), 0.0f, 1.0f));
    // Follows the lobby at once and not the alpha, so a bubble that is still fading out doesn't
    // catch a tap meant for the page.
    group->setBlocksTaps(isSeen() && !_tapped);
}

void SharedPendingXP::tapMe() {
    // The tap, the timer and a collecting of all bubbles can each get here. The first one counts,
    // which keeps the callback to a single run.
    if (std::exchange(_tapped, true))
        return;
    if (isSeen())
        SoundPlayer::PlaySound("Generic/xp_collect");
    ABAnimation::Anim_BurstSuck(Sequence::make(), this, "receiverExperience", 1).onComplete(this, [this] {
        object().destroy();
        _callback();
    });
}
