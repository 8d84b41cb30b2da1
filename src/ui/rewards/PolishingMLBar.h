#pragma once

#include "core/states/MonoStateMachine.h"
#include "data/markup/MarrowenMLString.h"
#include "engine/motion/Tween.h"
#include "ui/rewards/FollowedExpression.h"

namespace engine {
class Text;
}

// A bar that follows an expression: how far its progress is towards its target, as a fill and as "3/10" or "30%".
// Exactly at the target it enters `StateFull`, and below it `StateNotFull`.
//
//     <use template="ui/progressBar" name="wins">
//         <PolishingMLBar _mmlString='[…]' _foreground="#wins/fill" _text="#wins/text"/>
//     </use>
class PolishingMLBar : public MonoStateMachine {
    REGISTERED;

public:
    enum class MMLSource { String, Settings };
    struct StateNotFull : MonoState {};
    struct StateFull : MonoState {};

private:
    void onCreation() override;
    void mmlProgress();
    void writeText();

    MMLSource _mmlSource = MMLSource::String;
    MarrowenMLString _mmlString;
    int _settingTypeId = 0;
    engine::Ref<engine::Text> _text; // may be missing
    bool _inPercent = false;
    engine::Ref<engine::Image> _foreground;

    FollowedExpression _mml;
    engine::Tween _filling;
};
