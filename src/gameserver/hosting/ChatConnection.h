#pragma once

#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include <memory>

namespace gameserver {

class Chat;
class Wire;

// Answers a request for a web socket and carries messages between it and the chat, until either ends the connection.
void connectToChat(std::shared_ptr<Wire> wire,
                   const boost::beast::http::request<boost::beast::http::string_body> &request, Chat &chat);

} // namespace gameserver
