#pragma once

#include "ui/binding/ITieInReceiver.h"
#include "ui/rewards/MLDisplayBase.h"

// Shows a bound expression in the one of several displays that suits its number of tokens, and hides the others:
//
//     <MLDisplaySelector>
//         <_displays>
//             <FillDisplay _minTokens="1" _maxTokens="1" _display="#large"/>
//             <FillDisplay _minTokens="2" _maxTokens="6" _display="#row"/>
//         </_displays>
//     </MLDisplaySelector>
//
// When no range has the number, it takes the next display for more tokens; without one, none.
class MLDisplaySelector : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    struct FillDisplay : engine::Registered {
        REGISTERED;

        int _minTokens = -1;
        int _maxTokens = -1;
        engine::Ref<MLDisplayBase> _display;
        engine::Ref<engine::SceneObject> _displayParent; // shown and hidden in the display's place
    };

    void process(const engine::Value &data) override;

private:
    std::vector<FillDisplay> _displays;
    MarrowenML::ML _ml;
};
