#pragma once

#include "engine/object/Component.h"

#include <string>
#include <vector>

// Gives the player a name, a picture and contact details: from the social network, else from the phone's games service,
// else the town's own. What the player has chosen stays. The first one that starts does so at once and after every
// `GetMe`, for the rest of the process; it stands on the welcome screen's context.
class InformationTracker : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    bool autoSetName = true;
    std::vector<std::string> defaultPlayerNames{"Player"}; // without the setting "default_names"
};
