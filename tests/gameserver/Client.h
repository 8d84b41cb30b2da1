#pragma once

#include "contract/TablesVersion.h"
#include "engine/device/Folder.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"
#include "gameserver/GameServer.h"

#include <initializer_list>
#include <map>
#include <string>

// A client without a screen: it signs its commands and keeps the rows that the answers bring, as the game does.
class Client {
public:
    // What a phone's store gives for a payment.
    static std::string receipt(const std::string &payment, const std::string &product) {
        return R"({"Store":"GooglePlay","TransactionID":")" + payment + R"(","Payload":{"productId":")" + product +
               "\"}}";
    }

    using Fields = std::vector<std::pair<std::string, std::string>>;

    explicit Client(gameserver::GameServer &server, std::string device = "device")
        : _server(server), _device(std::move(device)) {}

    // The start of the game, up to the player's rows.
    void start();
    engine::Value signIn() { return signIn(_device); }
    engine::Value signIn(const std::string &proof);
    // The answer, after its instructions have been applied.
    engine::Value ask(const std::string &command, const Fields &fields = {});
    // The end of a game; what the fields don't tell is nothing. It counts as one of ten minutes, in which it can have
    // brought whatever is reported.
    engine::Value report(const std::string &command, Fields fields = {});
    // The same request comes again: its answer was lost on the way.
    engine::Value askAgain() { return send(_last); }
    const engine::HttpMessage &last() const { return _last; }
    engine::Value send(const engine::HttpMessage &request);
    engine::HttpMessage make(const std::string &command, const Fields &fields) const;

    std::int64_t number(const std::string &rowSet, const std::string &key, const std::string &column) const;
    std::int64_t coins() const { return number("currencies", "2", "amount"); }
    const std::map<std::string, engine::ValueMap> &rows(const std::string &rowSet) { return _rows[rowSet]; }
    const std::map<std::string, engine::ValueMap> &tables() const { return _tables; }
    const std::string &id() const { return _id; }

    static const engine::Signature signature;
    // Of the tables that its game can show: those that are shipped with it.
    std::int64_t version = tablesVersion(engine::Folder(engine::Folder::resources().path("gameserver")));

private:
    void apply(const engine::Value &answer);

    gameserver::GameServer &_server;
    std::string _device;
    std::string _id;
    std::string _key;
    engine::HttpMessage _last;
    std::map<std::string, std::map<std::string, engine::ValueMap>> _rows; // the player's own, by row set
    std::map<std::string, engine::ValueMap> _tables;
};
