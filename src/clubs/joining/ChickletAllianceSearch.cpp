/*
 * Shows one found club in the search list and carries a join through to the club's own screen. The
 * process method adds display fields to the row; tapJoin sends the request and pauses the search
 * screen, and AfterJoin either ends that pause with a message or goes on to Welcome. From there
 * openClub follows the club's upkeep, and during a round it waits for the lobby. Everything after
 * the request is static or free, so it doesn't need the tapped chicklet.
 */
#include "clubs/joining/ChickletAllianceSearch.h"

#include "clubs/chat/SharedChatClient.h"
#include "clubs/event/ModalClub.h"
#include "clubs/joining/ClubCrest.h"
#include "clubs/joining/ModalAllianceCard.h"
#include "clubs/joining/ModalAllianceCreate.h"
#include "clubs/joining/ModalAllianceSearch.h"
#include "clubs/membership/Alliance.h"
#include "clubs/membership/AllianceSync.h"
#include "contract/ChatRooms.h"
#include "contract/Clubs.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/value/Unicode.h"
#include "game/round/PlayState.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/ModalLobby.h"
#include "tutorial/playback/Tutorial.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ChickletAllianceSearch, MonoChicklet) {
    method("tapJoin", &ChickletAllianceSearch::tapJoin);
    method("tapMe", &ChickletAllianceSearch::tapMe);
}

namespace {

// Counts with the unicode helpers rather than in bytes: a text of 100 becomes its first 70 and
// three dots, one of 40 stays as it is.
std::string shortened(const std::string &description) {
    constexpr std::size_t longest = 70;
    return unicode::length(description) < longest ? description
                                                  : std::string(unicode::cut(description, longest)) + "...";
}

Static<Subscription> awaitedLobby;

bool hasLobby() {
    return bool(Scene::first<ModalLobby>());
}

// The chat doesn't open over the cards, nor over a tutorial.
void greetInChat() {
    // Runs some time after Welcome, so player and club are looked up afresh; whoever has left the
    // club by then gets no greeting.
    if (const auto me = Game::Me(); me && me->alliance())
        SharedChatClient::InjectMessage(SocketManager::MessageType::System, ChatRoomId::Club,
                                        LocalizationLoader::GetLocalized("Source.CLUB_JOINED_CHAT", {me->name()}),
                                        hasLobby() && !Scene::first<Tutorial>());
}

void openClub();

// Over a game it would be a way out of that: its button begins the next one.
void openClubInLobby() {
    *awaitedLobby = Game::OnContextChange().add(nobody, [](const Game::Object &, const Game::Object &opened) {
        // A context without a MainQueue leaves the subscription waiting for the next change. With
        // one, the club follows the queued pop-ups, and the subscription ends so that later visits
        // don't open it again.
        if (const auto popUps = opened ? opened->component<MainQueue>() : nullptr) {
            popUps->whenCompleted(popUps.get(), openClub);
            awaitedLobby->end();
        }
    });
}

// In place of the screen from which the player joined, but never of the lobby.
void openClub() {
    // Checked on each call: if another round has begun by the time the queue is done, the wait
    // starts over.
    if (Game::Context<PlayState>())
        return openClubInLobby();
    if (const auto me = Game::Me(); !me || !me->alliance()) // sent away again
        return;
    const auto stack = ModalStack::Current();
    // With a lobby, a stack of 1 gets the club on top, while at 2 the top screen is replaced.
    // Without a lobby, 1 is already enough to replace.
    if (stack && stack->stackSize() > (hasLobby() ? 1 : 0))
        stack->replace(ModalClub::Make());
    else if (stack && hasLobby())
        stack->push(ModalClub::Make());
    // They may lie further down, below a player's card or the shop.
    if (const auto search = Scene::first<ModalAllianceSearch>())
        search->leave();
    if (const auto founding = Scene::first<ModalAllianceCreate>())
        founding->leave();
}

} // namespace

TieInDataSource ChickletAllianceSearch::process(TieInDataSource club) {
    const int members = club.getInt("members"), seats = Helpers::settingInt("alliance_size");
    club.set("memberCount", LocalizationLoader::GetLocalized("Source.MEMBERS_COUNT", {members, seats}));
    club.set("description", shortened(club.dictionary()["description"].text()));
    club.set("crest", crestOfClub(club.getInt("id")));

    // The server decides, so the button stays; it is only green where that looks promising.
    const int rule = club.getInt("join_rules");
    // With 50 seats, 50 members make a club full under every rule. With 49, a passcode club looks
    // open only if its row carries the passcode, which tapJoin then sends along.
    const bool isFull = members >= seats, hasPasscode = !club.dictionary()["passcode"].text().empty();
    const bool isOpen = !isFull && (rule == JoinRule::Open || (rule == JoinRule::ByPasscode && hasPasscode));
    club.set("isOpen", isOpen);
    club.set("isShut", !isOpen);
    // Filled in for open clubs too, where it would name the closed rule, so it means something
    // only together with isShut.
    club.set("obstacle", LocalizationLoader::GetLocalized(isFull                         ? "Source.CLUB_IS_FULL"
                                                          : rule == JoinRule::ByPasscode ? "Source.CLUB_RULE_PASSCODE"
                                                                                         : "Source.CLUB_RULE_CLOSED"));
    return club;
}

void ChickletAllianceSearch::tapJoin() {
    const TieInDataSource club = *lastDataSource();
    ServerBase::AllianceJoin(club.getInt("id"), convert::toText(club.dictionary()["passcode"]), AfterJoin);
    if (const auto search = object().componentAbove<ModalAllianceSearch>())
        search->joiningClub(true);
}

void ChickletAllianceSearch::tapMe() {
    ModalStack::Show(ModalAllianceCard::Make(lastDataSource()->getString("id")));
}

void ChickletAllianceSearch::AfterJoin(const ServerRequest::Ref &request) {
    if (!request->succeeded()) {
        // Found through the scene, as a static method has no chicklet to start from.
        if (const auto search = Scene::first<ModalAllianceSearch>())
            search->joiningClub(false);
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.JOIN_FAIL"));
        return;
    }
    Welcome();
}

void ChickletAllianceSearch::Welcome() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.CLUB_JOINED"));
    Game::DelayedCallback(greetInChat, 3);
    if (const auto sync = Game::Context<AllianceSync>())
        sync->maintain(openClub);
    else
        openClub();
}
