#pragma once

#include "engine/object/Component.h"
#include "engine/value/ValueList.h"

#include <map>

class ServerRequest;

// What follows a game, up to the player's choice between the next one and the lobby. Nothing behind it takes taps.
// Stand-in: no cash-out, quick draw, leaderboard or chest; once all coins have landed it reports the result, and
// `ModalGameResult` shows what was paid.
class SharedPostGameAnimation : public engine::Component {
    REGISTERED;

public:
    // The callback runs at most once.
    static engine::Ref<SharedPostGameAnimation> Make(std::function<void(bool playAgain)> callback);

    void playAgain() { end(true); }
    void leave() { end(false); }

    void started() override;

private:
    using Belongings = std::map<std::pair<std::string, int>, int>; // amounts by row set and key

    static Belongings belongings();
    void awaitLandings();
    void submitScore();
    void afterSubmit(const ServerRequest &answer);
    engine::ValueList paid() const;
    void end(bool playAgain);

    std::function<void(bool)> _callback;
    double _lastLanding = 0; // the game time after which nothing is waited for
    int _points = 0;
    Belongings _beforePay;
};
