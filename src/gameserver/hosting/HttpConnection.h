#pragma once

#include "engine/net/HttpMessage.h"

#include <functional>
#include <memory>

namespace gameserver {

class AnswerPacker;
class Chat;
class Wire;

using Answered = std::function<void(const engine::HttpAnswer &)>;
using Ask = std::function<void(engine::HttpMessage, Answered)>;

// Reads a client's requests one after the other and writes their answers. A request for a web socket leads to the chat.
// What is no HTTP, or is too large, ends the connection.
void serveHttp(std::shared_ptr<Wire> wire, Ask ask, AnswerPacker &packer, Chat &chat);

} // namespace gameserver
