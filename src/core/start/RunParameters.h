#pragma once

#include "engine/object/Component.h"
#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>
#include <vector>

// What the game was started with: by a link, a web page or a notification. Collected once, during the start-up.
class RunParameters {
public:
    // The callback runs once all is collected; at once when it already is.
    static void Initialize(std::function<void()> callback);

    // As text; empty when there is no such parameter.
    static std::string LaunchParam(std::string_view key);
    // Parameters that arrive while the game runs. They don't count as those of the launch.
    static engine::Event<engine::ValueMap> &OnRealTimeParams();
    // Those of them that came when nobody listened yet, as during a slow start.
    static std::vector<engine::ValueMap> TakeEarlyParams();
    // Hears of the notifications that the player taps. Call it before the first can come.
    static void FollowNotifications();

    // Notices the links that bring the player back to the running game.
    class RunParameterListener;
};

class RunParameters::RunParameterListener : public engine::Component {
    REGISTERED;

public:
    void started() override;
    void applicationFocused(bool focused) override;

private:
    std::string _url = "junk"; // the newest link; at first one that can't be
};
