#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "core/config/Config.h"
#include "engine/input/Input.h"
#include "engine/net/Network.h"
#include "engine/ui/ScrollView.h"
#include "engine/value/Json.h"
#include "social/friends/ModalFriends.h"
#include "tools/stage/Stage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

constexpr int friendCount = 500;

// The answer to "FriendListSync" for a player with that many friends.
std::string manyFriends() {
    ValueList instructions;
    const auto update = [&](const std::string &user, const char *rowSet, const std::string &key, const ValueMap &data) {
        const ValueMap meta{{"object", "user"}, {"object_id", user}, {"row_set", rowSet}, {"key", key}};
        instructions.add(ValueMap{{"0", "update"}, {"meta", meta}, {"data", data}});
    };
    for (int number = 0; number < friendCount; ++number) {
        const std::string id = std::to_string(5000 + number);
        update("1001", "friends", id, {{"userid", id}, {"state", number % 50 ? "Friend" : "Asked"}});
        update(id, "users", "", {{"name", "Whistling Clementine " + id}, {"level", number % 60}, {"card_back", 1}});
    }
    return json::encode(ValueMap{{"code", 1}, {"ins", instructions}});
}

// The milliseconds of each frame while a finger pulls the list to its end, 60 pixels a frame. Before that the
// player searches, and takes the search back.
std::vector<double> scrollThrough() {
    stage::Stage stage;
    stage.perform("options --template contexts/contextMain --player regular");
    stage.perform("wait 5");
    const auto server = *Network::server(Config::HostName);
    Network::serve(Config::HostName, [](const HttpMessage &) { return HttpAnswer{.content = manyFriends()}; });
    const auto screen = ModalFriends::Make();
    ModalStack::Current()->push(screen);
    stage.perform("until player5000");
    Network::serve(Config::HostName, server);
    stage.perform("wait 1");

    const auto list = screen->object().child("front/content/paper/StateFriends/friends");
    const auto view = list->component<ScrollView>();
    std::vector<double> times;
    const auto timedFrame = [&] {
        times.push_back(1000 * secondsOf([&] { stage.driver().step(Driver::frameLength); }));
    };
    stage.perform("tap search");
    Input::textTyped("1");
    for (int frame = 0; frame < 40; ++frame) {
        if (frame == 20)
            Input::keyPressed("Backspace");
        if (frame == 21)
            Input::keyReleased("Backspace");
        timedFrame();
    }
    while (view->position().y > 0 || list->component<MonoTray>()->cellParent().childCount() != friendCount) {
        glm::vec2 finger(900, 200);
        Input::pointerPressed(0, finger);
        timedFrame();
        for (int step = 0; step < 8; ++step) {
            Input::pointerMoved(0, finger += glm::vec2(0, 60));
            timedFrame();
        }
        Input::pointerReleased(0, finger);
        timedFrame();
    }
    return times;
}

void longestFrameAmong500Friends(benchmark::State &state) {
    for (auto _ : state) {
        const std::vector<double> best = bestOfEachFrame(3, scrollThrough);
        state.counters["figure"] = std::ranges::max(best);
        state.counters["lastFrame"] = best.back();
    }
}
FIGURE(longestFrameAmong500Friends, 4);

} // namespace
