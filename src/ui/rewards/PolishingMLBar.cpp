/*
 * Ties a fill image, an optional text and two states to one followed expression, taken from a
 * setting or from the component's own string. Creation sets the fill and the state directly; each
 * later change glides the fill and switches state only when the fraction calls for the other one.
 */
#include "ui/rewards/PolishingMLBar.h"

#include "core/config/Settings.h"
#include "data/markup/MarrowenMLNode.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "ui/rewards/GoalText.h"
#include "ui/text/RichTextExtensions.h"

using namespace engine;

REGISTER(PolishingMLBar, MonoStateMachine) {
    field("_mmlSource", &PolishingMLBar::_mmlSource);
    field("_mmlString", &PolishingMLBar::_mmlString);
    field("_settingTypeId", &PolishingMLBar::_settingTypeId);
    field("_text", &PolishingMLBar::_text);
    field("_inPercent", &PolishingMLBar::_inPercent);
    field("_foreground", &PolishingMLBar::_foreground).required();
    state<StateNotFull>("StateNotFull");
    state<StateFull>("StateFull");
}

void PolishingMLBar::onCreation() {
    MonoStateMachine::onCreation();
    _mml.follow(_mmlSource == MMLSource::Settings ? MarrowenML::Make(Helpers::settingString(_settingTypeId))
                                                  : _mmlString.render(),
                this, [this] { mmlProgress(); });
    const float fraction = _mml->progressPercentHuman();
    _foreground->setFillAmount(std::clamp(fraction, 0.0f, 1.0f));
    writeText();
    if (fraction == 1)
        toState<StateFull>();
    else
        toState<StateNotFull>();
}

void PolishingMLBar::mmlProgress() {
    const float fraction = _mml->progressPercentHuman();
    // The old glide has to end first, or two tweens would write the same fill.
    _filling.kill();
    _filling = fill(_foreground, std::clamp(fraction, 0.0f, 1.0f), 0.25f);
    writeText();
    // The state goes by the unclamped fraction. One above 1 meets neither condition and leaves the
    // state as it is.
    if (fraction == 1 && isIn<StateNotFull>())
        toState<StateFull>();
    else if (fraction < 1 && isIn<StateFull>())
        toState<StateNotFull>();
}

void PolishingMLBar::writeText() {
    if (!_text)
        return;
    const double progress = _mml->progressHuman(), target = _mml->targetHuman();
    // A target of 0 counts as 100%, which avoids dividing by it; 3 of 10 gives 30%.
    RichTextExtensions::SetTextProperties(
        _text, _inPercent ? convert::toText(Value(target == 0 ? 100 : progress / target * 100)) + "%"
                          : goalText(*_mml.operator->()));
}
