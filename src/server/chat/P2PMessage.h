#pragma once

#include "server/chat/SocketManager.h"

class User;

// What another player's game told this one.
class SocketManager::P2PMessage {
public:
    explicit P2PMessage(engine::ValueMap msg);

    const std::string &cmd() const { return _cmd; }
    const engine::ValueMap &msg() const { return _msg; } // what came with it
    const std::string &fromId() const { return _from; }
    const std::string &fromDomain() const { return _fromDomain; }
    std::shared_ptr<User> from() const;
    double time() const { return _time; }
    double age() const;

private:
    engine::ValueMap _msg;
    std::string _cmd;
    std::string _from;
    std::string _fromDomain;
    double _time;
};

// Whether the chat server could deliver a message.
class SocketManager::P2PResponse {
public:
    explicit P2PResponse(engine::ValueMap report) : _obj(std::move(report)) {}
    int sent() const;

private:
    engine::ValueMap _obj;
};
