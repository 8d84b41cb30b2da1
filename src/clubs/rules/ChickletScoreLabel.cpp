/*
 * Shows a line of points in one of two texts, chosen by "enableStyle".
 */
#include "clubs/rules/ChickletScoreLabel.h"

#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(ChickletScoreLabel, MonoChicklet) {
    field("_normalText", &ChickletScoreLabel::_normalText).required();
    field("_styleText", &ChickletScoreLabel::_styleText).required();
    state<StateDefault>("StateDefault");
    state<StateStyled>("StateStyled");
}

TieInDataSource ChickletScoreLabel::process(TieInDataSource points) {
    const bool isStyled = points.getBool("enableStyle");
    // The state and the text must be chosen by the same flag, since only the chosen text is set
    // and the other keeps its old content.
    if (isStyled)
        toState<StateStyled>();
    else
        toState<StateDefault>();
    (isStyled ? _styleText : _normalText)->setText(points.getString("scoreText"));
    return points;
}
