/*
 * Applies the data of answers at once or keeps it back while a hold lasts. Each answer passes
 * through add, which queues it whole, splits it or hands it to ServerRequest::ProcessResponse.
 * When the last hold of a kind ends, takeUp sends the queue through add again, oldest first, so
 * whatever another hold still covers simply returns to the queue.
 */
#include "server/requests/HeldAnswers.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/object/Callbacks.h"
#include "engine/value/ValueList.h"
#include "server/requests/AnswerRows.h"
#include "server/requests/CommandTraits.h"
#include "server/requests/ServerAnswer.h"
#include "server/requests/ServerRequest.h"

#include <deque>
#include <stdexcept>

using namespace engine;

namespace {

struct Waiting {
    ValueMap answer;
    bool waitsForPayout;
};
struct State {
    int holdsOfAll = 0;
    int holdsOfPayouts = 0;
    std::deque<Waiting> waiting; // the oldest first
};
Static<State> state;

void takeUp() {
    // The queue is emptied before the walk, because add compares each answer with those waiting
    // and may append to the queue. An answer that fails is logged, and the rest still get their
    // turn.
    for (const Waiting &next : std::exchange(state->waiting, {}))
        try {
            HeldAnswers::add(next.answer, next.waitsForPayout);
        } catch (const std::exception &error) {
            ServerAnswer::logUnreadable(error.what());
        }
}

// What the player has chosen for himself, such as the language. It may travel with any answer and is never part of a
// payout.
AnswerRows ownRow() {
    return AnswerRows({{"rowSets", ValueList{ValueList{"user", Game::Me() ? Game::Me()->id() : "", "users"}}}});
}

} // namespace

std::function<void()> HeldAnswers::holdAll(float latest) {
    ++state->holdsOfAll;
    return once(releaseAll, latest);
}

void HeldAnswers::releaseAll() {
    // Can be called without a hold. The count then returns to 0, or the next holdAll would bring
    // it only to 0 and hold nothing.
    if (--state->holdsOfAll < 0) {
        state->holdsOfAll = 0;
        log::error("Pause Less than 0.  This should NEVER happen!");
    }
    if (state->holdsOfAll == 0)
        takeUp();
}

std::function<void()> HeldAnswers::holdPayouts(float latest) {
    ++state->holdsOfPayouts;
    return once(
        [] {
            if (--state->holdsOfPayouts == 0)
                takeUp();
        },
        latest);
}

int HeldAnswers::count() {
    return state->holdsOfAll + state->holdsOfPayouts;
}

bool HeldAnswers::waitsForPayout(std::string_view command) {
    return state->holdsOfPayouts > 0 && CommandTraits::of(command).pays;
}

void HeldAnswers::add(const ValueMap &answer, bool waitsForPayout) {
    // Checked first, so under this hold even the player's own row waits.
    if (state->holdsOfAll > 0) {
        state->waiting.push_back({answer, waitsForPayout});
        return;
    }
    if (waitsForPayout && state->holdsOfPayouts > 0) {
        // part gives what lies outside the player's own row first; that waits, and the row itself
        // is applied now.
        const auto [payout, own] = ownRow().part(answer);
        state->waiting.push_back({payout, true});
        return ServerRequest::ProcessResponse(own);
    }
    AnswerRows ahead;
    for (const Waiting &each : state->waiting)
        ahead.add(each.answer);
    if (ahead.empty())
        return ServerRequest::ProcessResponse(answer);
    // If a waiting answer changes currency 3 and this one changes currency 3 and mission 9, the
    // mission passes now and the currency queues up behind. Otherwise the older value would later
    // overwrite the newer one.
    const auto [passing, waiting] = ahead.part(answer);
    if (!waiting.empty())
        state->waiting.push_back({waiting, false});
    ServerRequest::ProcessResponse(passing);
}
