/*
 * Runs the steps of one object in order. play may first ask the table and the server; playStep
 * then starts a step, whose callback leads to onStepComplete, which advances playingStep and
 * starts the next. A step may be done inside its own play, so these calls can nest. A run ends
 * through finish, after the last step or a refusal, or through forceKill. Both pass through
 * release, which clears isPlaying, tells the played steps and destroys the object, and both raise
 * onEnded after it.
 */
#include "tutorial/playback/Tutorial.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/reporting/MarketingEvents.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "platform/notices/ModalConnectionError.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "server/requests/ServerRequest.h"
#include "tutorial/playback/TutorialStep.h"
#include "tutorial/playback/Tutorials.h"

using namespace engine;

namespace {

// So many instant steps in a row are a loop, which goes on in the next frame.
constexpr int greatestDepth = 100;

Static<Ref<Tutorial>> acting;

std::string nameForLogs(std::string_view name) {
    std::string text = unicode::lower(name);
    std::ranges::replace(text, ' ', '_');
    return std::string(unicode::trimmed(text));
}

// Splits the variant off the name: "club_v2" is logged as "club" with variant 2, and plain "club"
// with variant -1.
void logStep(const std::string &name, int step) {
    static const Pattern suffix("_v([0-9]+)$");
    const auto match = suffix.find(name);
    const int variant = match ? int(convert::parseInteger(match->groups[0]).value_or(-1)) : -1;
    ServerBase::TutorialStep(name.substr(0, match ? match->position : name.size()), step, variant, nullptr);
}

} // namespace

REGISTER(Tutorial, Component) {}

Ref<Tutorial> Tutorial::Acting() {
    return *acting;
}

// --- The start ---

void Tutorial::play(Completion onComplete, bool logStart) {
    Helpers::LogFormat("Starting Tutorial ({0})", {nameForLogs(object().name())});
    isPlaying = true;
    _context = Game::Context();
    _isOverContext = _context.exists();
    _onComplete = std::move(onComplete);
    // That dialog needs a tap, and would lie behind the blocks. Before the first step it may be the start's own.
    listen(ModalConnectionError::OnOpen(), [this] {
        if (playingStep >= 0)
            forceKill();
    });
    logStart ? startIfAllowed() : playStep(0);
}

bool Tutorial::isAllowed() const {
    const auto row = tutorialTypeRow();
    if (!row || row->getInt("active") == 0) {
        Helpers::Log("Tutorial with this name doesn't exist, or its not active");
        return false;
    }
    const auto mine = (*Game::Me())["tutorials"]->getOrCreate({row->id()});
    const int limit = row->getInt("max_starts");
    // A limit of 0 or less sets no limit. With 3, a player who has 2 starts may begin, and one who
    // has 3 may not.
    return (limit <= 0 || mine->getInt("starts") < limit) && row->getMML("req_ml")->canAfford() &&
           mine->getInt("seen") < 1;
}

void Tutorial::startIfAllowed() {
    if (!isAllowed())
        return finish(false);
    // _pause is called in release and nowhere else, so what it holds back waits until the run
    // ends, also when the start is refused.
    if (const Value holds = displayContent()["_pause"]; !holds.isNone() && convert::toInt32(holds) == 1)
        _pause = ServerRequest::ProcessResponsesPause();
    const auto answered = [this](const auto &answer) { answer->succeeded() ? playStep(0) : finish(false); };
    ServerBase::TutorialStart(tutorialTypeRow()->getString("asset_name"), "", {this, answered});
}

// --- The steps ---

void Tutorial::playStep(int index) {
    playingStep = index;
    const std::vector<TutorialStep *> all = steps();
    if (index >= int(all.size()))
        return finish(true);
    // An instant step brings control back here one level deeper. Putting the rest off lets those
    // calls return, so the count starts from 0 again and the stack stays bounded.
    if (_depth >= greatestDepth) {
        after(0, this, [this, index] { playStep(index); });
        return;
    }
    TutorialStep *const step = all[std::size_t(index)];
    // A step played again moves to the end instead of being listed twice: after A, B and A the
    // list is B, A. So release tells it once, in the place of its latest play.
    std::erase(_played, step);
    _played.push_back(step);

    // Starts can nest, so each one puts back the value that it found rather than null.
    const Ref<Tutorial> outer = std::exchange(*acting, this);
    ++_depth;
    const bool started = guarded([&] {
        step->init(*this);
        step->play([this] { onStepComplete(); }, index);
    });
    --_depth;
    *acting = outer;
    // A step that completed or jumped before it threw has already moved playingStep, and advancing
    // once more would skip a step. The base cleanUp clears active, so a late playCallback has no
    // effect.
    if (!started && isPlaying && playingStep == index) {
        guarded([&] { step->cleanUp(); });
        onStepComplete();
    }
}

void Tutorial::jumpTo(int index) {
    // A log that still waits takes the new index: if step 3 jumps to 7 in the frame in which it
    // began, 7 is logged in its place. The jump schedules no log of its own.
    if (const auto waiting = _stepToLog.lock())
        *waiting = index;
    playStep(index);
}

void Tutorial::onStepComplete() {
    if (!isPlaying)
        return;
    Helpers::Log("Tutorial - On Step Completed");
    ++playingStep;
    if (const auto waiting = _stepToLog.lock())
        *waiting = playingStep;
    onTutorialStepFinished.raise();
    // A listener may have ended the run just now, and no step may start after release.
    if (!isPlaying)
        return;
    if (playingStep < int(steps().size())) {
        Helpers::LogFormat("Playing tutorial step {0}", {playingStep});
        scheduleStepLog();
        return playStep(playingStep);
    }
    // Only this way out logs the completion. A run without steps, or a jump past the last one,
    // ends in playStep without it.
    const std::string name = nameForLogs(object().name());
    Helpers::LogFormat("Completing Tutorial ({0})", {name});
    Helpers::LogFacebookTutorialEvent(name);
    finish(true);
}

// One a frame, with the latest step; it goes out also when the run is over by then.
void Tutorial::scheduleStepLog() {
    // The waiting callback alone owns the number, so the weak pointer expires once the log is out,
    // and the next step can schedule another.
    if (!_stepToLog.expired())
        return;
    auto step = std::make_shared<int>(playingStep);
    _stepToLog = step;
    Game::WaitOneFrame([name = std::string(object().name()), step = std::move(step)]() mutable {
        logStep(name, *std::exchange(step, nullptr));
    });
}

void Tutorial::pause() {
    isPaused = true;
    onTutorialPaused.raise();
}

void Tutorial::unpause() {
    isPaused = false;
    onTutorialResumed.raise();
}

// --- The end ---

void Tutorial::finish(bool flag) {
    release();
    // onEnded has to follow even when the completion throws, because the queue of TutorialPlayer
    // moves on by it.
    if (_onComplete)
        guarded([&] { _onComplete(flag); });
    onEnded.raise(flag);
}

// Another context may have taken the place of the one that it speaks about, or none: between two players there is none
// until the server has sent the second one's rows.
void Tutorial::update() {
    // A run that began without a context isn't bound to one, so this check never ends it.
    if (_isOverContext && (!_context || _context != Game::Context()))
        forceKill();
}

void Tutorial::forceKill() {
    // Clearing the flag first makes a second kill do nothing, such as the one from destroyed()
    // after release has destroyed the object.
    if (!std::exchange(isPlaying, false))
        return;
    if (!_played.empty() && _played.back()->active)
        guarded([&] { _played.back()->cleanUp(); });
    release();
    onEnded.raise(false);
}

void Tutorial::release() {
    isPlaying = false;
    // Each call is guarded by itself, so a step that throws doesn't keep the others from letting
    // go or the object from being destroyed.
    for (auto step = _played.rbegin(); step != _played.rend(); ++step)
        guarded([&] { (*step)->tutorialEnded(); });
    if (_pause)
        _pause();
    object().destroy();
}

// --- What steps ask ---

std::vector<TutorialStep *> Tutorial::steps() const {
    // Other components are left out, so an index counts steps only: with the Tutorial itself
    // first, the step after it is 0.
    std::vector<TutorialStep *> all;
    for (Component *component : object().rawComponents())
        if (TutorialStep *step = castComponent<TutorialStep>(*component))
            all.push_back(step);
    return all;
}

Value Tutorial::retrieveFromCache(const std::string &key) const {
    const auto found = _objectCache.find(key);
    return found == _objectCache.end() ? Value() : found->second;
}

std::shared_ptr<TypeRow> Tutorial::tutorialTypeRow() const {
    return Helpers::TutorialRow("", object().name());
}

Value Tutorial::displayContent() const {
    const auto row = tutorialTypeRow();
    return row ? row->getJsonDictionary("display_content") : Value();
}
