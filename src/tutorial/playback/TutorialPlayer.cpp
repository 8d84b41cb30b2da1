/*
 * Starts a tutorial once its condition holds, and lets the players that use the queue take turns
 * through a shared `current` and a shared line of waiters. started sets up two watches: one plays,
 * the other only marks as seen. play either joins the line or becomes current and makes a run.
 * When that run ends, by whatever way, its onEnded calls playNext, which hands the turn on.
 */
#include "tutorial/playback/TutorialPlayer.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/value/Pattern.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "tutorial/playback/Tutorial.h"
#include "tutorial/playback/TutorialScript.h"

#include <deque>

using namespace engine;

namespace {

Static<std::deque<Ref<TutorialPlayer>>> playQueue;
Static<Ref<TutorialPlayer>> current;

bool isMarked(const std::string &flag) {
    return Game::Me()->personal()->getString(flag) == "1";
}

void pay(const std::string &reward) {
    if (!reward.empty())
        MarrowenML::Make(Value(reward))->pay();
}

} // namespace

REGISTER(TutorialPlayer, Component) {
    field("tutorial", &TutorialPlayer::_tutorial);
    field("doPlayMLString", &TutorialPlayer::_doPlayMLString);
    field("doNotPlayMLString", &TutorialPlayer::_doNotPlayMLString);
    field("playOnlyOnce", &TutorialPlayer::_playOnlyOnce);
    field("payOnStart", &TutorialPlayer::_payOnStart);
    field("payOnComplete", &TutorialPlayer::_payOnComplete);
    field("useTutorialQueue", &TutorialPlayer::_useTutorialQueue);
    method("play", &TutorialPlayer::play);
    method("flagSeen", &TutorialPlayer::flagSeen);
}

Ref<TutorialPlayer> TutorialPlayer::CurrentlyPlaying() {
    return *current;
}

void TutorialPlayer::started() {
    if (!_tutorial)
        return;
    if (!_doNotPlayMLString.empty())
        _doNotPlayML.start(_doNotPlayMLString, this, [this] { flagSeen(); });
    // The mark is looked at only here; play() doesn't check it, so a direct call plays a tutorial
    // that was seen before.
    if (!(_playOnlyOnce && isMarked(seenFlag())) && !_doPlayMLString.empty())
        _doPlayML.start(_doPlayMLString, this, [this] { play(); });
}

void TutorialPlayer::play() {
    if (!_tutorial)
        return;
    if (*current && _useTutorialQueue)
        return playQueue->push_back(this);
    *current = this;
    _run = _tutorial->make();
    // A killed run has no completion, and the queue must move on all the same.
    _run->onEnded.listen(nobody, [self = Ref(this)](bool) {
        if (*current == self)
            *current = nullptr;
        playNext();
    });
    _run->play([self = Ref(this)](bool flag) {
        if (self)
            self->onComplete(flag);
    });
    // The mark is asked for at the start, not at the end, so a run that is killed halfway counts
    // as seen too.
    if (_playOnlyOnce)
        flagSeen();
    pay(_payOnStart);
}

void TutorialPlayer::onComplete(bool) {
    pay(_payOnComplete);
    *current = nullptr;
}

void TutorialPlayer::playNext() {
    // A waiter that is gone, or whose run ends within its own play, leaves current empty, and the
    // turn passes to the one behind it. Each is taken off before it plays, since play can come
    // back here through onEnded.
    while (!*current && !playQueue->empty()) {
        const Ref<TutorialPlayer> next = playQueue->front();
        playQueue->pop_front();
        if (next)
            next->play();
    }
}

// Needs a tutorial. The name "Club Intro!" gives "seen_Club_Intro".
std::string TutorialPlayer::seenFlag() const {
    static const Pattern others("[^a-zA-Z0-9_. ]+");
    std::string name(_tutorial->name());
    std::ranges::replace(name, ' ', '_');
    return "seen_" + others.replaceAll(name, "");
}

void TutorialPlayer::flagSeen() {
    if (_tutorial && !isMarked(seenFlag()))
        ServerBase::TutorialSeen2(seenFlag(), "", nullptr);
}

void TutorialPlayer::destroyed() {
    _doPlayML.stop();
    _doNotPlayML.stop();
    // Killing the run raises its onEnded, so the waiting players get their turn although this one
    // goes.
    if (_run)
        _run->forceKill();
}
