#pragma once

#include "engine/object/Component.h"
#include "server/requests/ServerRequest.h"

class ToggleStateButton;

// What many screens do alike: ask the player, ask the server, or both in turn. The asker is the dialog or cell that
// calls; its callbacks are dropped once it has gone, so they may capture `this`.
namespace Asking {

using Answer = ServerRequest::Callback;

// Asks a question, and runs `yes` for a yes.
void confirm(engine::Component &asker, std::string_view question, std::function<void()> yes);

// The callback for one command. Until the answer comes, the dialog around the asker takes no input, so nothing is sent
// twice. A refusal is told in a message box, with the text of that key, also when the asker has gone; then `refused`
// runs.
//
//     Server::EventJoin(id, Asking::successOrMessage(*this, [this](const auto &) { toState<StateJoined>(); }));
Answer successOrMessage(engine::Component &asker, Answer succeeded, Answer refused = nullptr,
                        std::string refusalKey = "Source.SOMETHING_WENT_WRONG");

// What the player is told of a refusal: that text, or that a prize is claimed, as by another device of the player.
std::string refusalOf(const ServerRequest &request, std::string_view usualKey = "Source.SOMETHING_WENT_WRONG");

// For a command that keeps nobody waiting: `answered` gets the answer, and then a refusal is told in the same way;
// several at once are told once.
//
//     ServerBase::FriendListReply(id, value, Asking::orMessage());
Answer orMessage(Answer answered = nullptr);

// For a claim whose screen can be closed, and opened again, before the answer comes: while it is under way, the same
// claim isn't sent a second time, to be refused, but gets that answer too.
//
//     Asking::once("puzzle 7", answered, [](auto answer) { Server::CollectionGroupClaim(7, answer); });
void once(const std::string &claim, Answer answered, const std::function<void(Answer)> &send);

// For what a switch was just set to: a refusal puts it back as well. Until the answer the switch takes no further tap.
//
//     ServerBase::ToastsSet(on ? 0 : 1, Asking::orSwitchBack(*button));
Answer orSwitchBack(ToggleStateButton &button);

// Both: after a yes, `send` gets the callback for its command.
//
//     Asking::confirmAndSend(*this, question, [id](auto answer) { Server::FriendListBlock(id, answer); },
//                            [this](const auto &) { close(); });
void confirmAndSend(engine::Component &asker, std::string_view question, std::function<void(Answer)> send,
                    Answer succeeded = nullptr);

} // namespace Asking
