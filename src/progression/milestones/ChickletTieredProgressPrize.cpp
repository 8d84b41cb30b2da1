/*
 * Colours and places the mark of one tier, then replaces its number by grouped text.
 */
#include "progression/milestones/ChickletTieredProgressPrize.h"

#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletTieredProgressPrize, MonoChicklet) {
    state<StateRed>("StateRed");
    state<StateBlack>("StateBlack");
}

TieInDataSource ChickletTieredProgressPrize::process(TieInDataSource d) {
    if (d.getInt("lastChicklet") == 1)
        toState<StateRed>();
    else
        toState<StateBlack>();
    const double required = double(Helpers::ToInt64(d.getObject("maxRequired")));
    const double most = double(Helpers::ToInt64(d.getObject("maxScore")));
    const float width = object().parent()->transform().rect().size().x;
    // Measured from the parent's middle: at a width of 400, 300 of 1200 gives 100 - 200 = -100. A
    // "maxScore" of 0 puts it at the left end.
    object().transform().setLocalPosition({width * (most > 0 ? float(required / most) : 0) - width / 2, 0, 0});
    d.set("maxRequired", Helpers::Grouped(required));
    return d;
}
