/*
 * Decides from the player's item rows whether the week's set can be turned in, and carries the
 * turn-in through. `detectState` chooses between the ready and the not-ready state, and a tap
 * leads on from the ready one. The turn-in locks the screen and the top bar, tosses up a copy of
 * each slot, sends the command when the last copy has landed, and then reloads the screen and
 * shows what was paid. `_scheduleId` ties the count, the command and the chat note to one week,
 * and `setStartState` sets it.
 */
#include "clubs/event/CollectionTurnInMachine.h"

#include "clubs/chat/SharedChatClient.h"
#include "clubs/event/ModalClub.h"
#include "clubs/membership/Alliance.h"
#include "contract/ChatRooms.h"
#include "contract/EventType.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/animation/ABAnimation.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/Asking.h"
#include "ui/input/InputLock.h"

using namespace engine;

// Empty for a player who isn't among the club's members.
static std::string completionNote(int scheduleId) {
    const auto me = Game::Me();
    const auto member = me->alliance() ? (*me->alliance())["members"]->find(me->id()) : nullptr;
    if (!member)
        return {};
    // A member row that still carries another week counts as a first completion. With `scheduleId`
    // 12, a row of week 12 with 3 completions gives the plural text with 3, while a row of week 11
    // gives the single one, whatever its count.
    const int count = member->getInt("schedule_id") == scheduleId ? member->getInt("collection_completions") : 1;
    return count > 1 ? LocalizationLoader::GetLocalized("Source.COLLECTION_COMPLETED_CHAT_MANY", {me->name(), count})
                     : LocalizationLoader::GetLocalized("Source.COLLECTION_COMPLETED_CHAT", {me->name()});
}

struct CollectionTurnInMachine::StateTurningIn : ParentState<CollectionTurnInMachine> {
    void enter(const ValueMap &) override {
        _screen = ModalClub::Current(); // a tutorial may have lifted the shelf out of it
        // Both locks last until `finish`, so each way out of this state has to go through it.
        _unlockTopBar = lockFor(object(), Scene::first<SharedTopBar>());
        _unlockScreen = lockFor(object(), _screen);
        float delay = 0;
        // The delay grows before it is used: five slots start at 0.5, 1, 1.5, 2 and 2.5 seconds.
        for (const Object &slot : _screen->collectionItems())
            toss(slot, delay += 0.5f);
    }

    void toss(const Object &slot, float delay) {
        const Object copy = SceneObject::copy(slot, slot->parent());
        copy->child("amount")->destroy();
        copy->toFront();
        // Counted at once and not when the flight begins. All copies are therefore counted before
        // the first one lands, and the count reaches 0 only with the last.
        ++_threads;
        const auto landed = [this, copy] {
            copy->destroy();
            if (--_threads == 0)
                send();
        };
        ABAnimation::Anim_TossUp(Sequence::make().wait(delay), copy, stateObject(), 1)
            .join(spin(copy, 1080, 1).ease(Ease::Linear))
            .join(scale(copy, 0.75f, 1))
            .onComplete(this, landed);
    }

    void send() {
        // The week may have ended while the items flew. The screen tells of that, and trading them in pays the prize.
        const auto week = EventSync::Current(EventType::ClubCollection);
        // If `_scheduleId` is 12 and week 13 runs by now, or none does, nothing is sent and only
        // the locks are undone.
        if (!week || week->schedulerId() != _m->_scheduleId)
            return finish();
        // One handler serves both outcomes, as the locks must go after a failure too. `afterAll`
        // tells the outcomes apart by `succeeded()`.
        const auto answered = whileIn(*this, [this](const ServerRequest::Ref &answer) { afterAll(*answer); });
        Server::ClubCollectionCompleteAll(Asking::successOrMessage(*_m, answered, answered));
    }

    void afterAll(const ServerRequest &answer) {
        // Written before `reset` asks the server again, and copied into the closure below, which
        // runs only after the prize has been shown.
        const std::string note = completionNote(_m->_scheduleId);
        _screen->reset();
        finish();
        if (!answer.succeeded())
            return;
        const auto paid = MarrowenML::Make(Helpers::jsonArray(answer.parsed(), "paid").list());
        ModalItemReceived::Make(paid, true)->then(_screen.get(), [note] {
            if (!note.empty())
                SharedChatClient::InjectMessage(SharedChatClient::MessageType::System, ChatRoomId::Club, note, true);
        });
    }

    // `detectState` comes last because it leaves this state. It also makes up for the calls that
    // `setStartState` and the row listener skipped during the turn-in.
    void finish() {
        _unlockScreen();
        _unlockTopBar();
        _m->detectState();
    }

    int _threads = 0; // items in the air
    Ref<ModalClub> _screen;
    std::function<void()> _unlockTopBar;
    std::function<void()> _unlockScreen;
};

REGISTER(CollectionTurnInMachine, MonoStateMachine) {
    method("tapTurnIn", &CollectionTurnInMachine::tapTurnIn);
    state<StateTurnInNotReady>("StateTurnInNotReady");
    state<StateTurnInReady>("StateTurnInReady");
    state<StateTurningIn>("StateTurningIn");
}

void CollectionTurnInMachine::onCreation() {
    MonoStateMachine::onCreation();
    setStartState(EventSync::Current(EventType::ClubCollection));
    // An item may also be given away again.
    listen((*Game::Me())["club_collection_items"]->OnFrameAfterChange, [this] {
        // Changes state only when the answer differs from the state it is in: the fifth item makes
        // it ready, another copy of an item already held changes nothing. A running turn-in is
        // left alone, or its locks would stay.
        if (!isIn<StateTurningIn>() && isIn<StateTurnInReady>() != isReady())
            detectState();
    });
}

void CollectionTurnInMachine::setStartState(const EventSync::EventRef &event) {
    // Without an event the id is 0. The id is taken over even during a turn-in, and `send`
    // compares the running week with it; only the change of state waits for `finish`.
    _scheduleId = event ? event->schedulerId() : 0;
    if (!isIn<StateTurningIn>())
        detectState();
}

void CollectionTurnInMachine::detectState() {
    if (isReady())
        toState<StateTurnInReady>();
    else
        toState<StateTurnInNotReady>();
}

// Counts rows and not pieces. Amounts of 2, 1, 1, 1 and 0 make four rows, which isn't enough, and
// neither are five pieces of one item.
bool CollectionTurnInMachine::isReady() const {
    const auto items = (*Game::Me())["club_collection_items"]->where("schedule_id", "=", _scheduleId);
    return items->where("amount", ">", 0)->count() >= ModalClub::itemCount;
}

// A second tap finds the machine in `StateTurningIn` and does nothing, so a set is sent once.
void CollectionTurnInMachine::tapTurnIn() {
    if (isIn<StateTurnInReady>())
        toState<StateTurningIn>();
}
