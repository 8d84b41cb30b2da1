#pragma once

#include "data/MarrowenObject.h"

#include <functional>
#include <map>

class MarrowenWrite;
class PublishingSession;
class User;

// Who owns player data: the game server, or this device. Makes the data objects on first request and keeps them, knows
// which row sets each kind of object has, and signs the player in.
class MarrowenAuthority {
public:
    using Object = std::shared_ptr<MarrowenObject>;
    using Answer = std::function<void(const engine::ValueMap &)>;

    virtual ~MarrowenAuthority();

    // While off, row and row-set events are not raised.
    static bool SEND_EVENTS();
    static void setSEND_EVENTS(bool send);

    std::string auth; // carried by every command; empty until the player has signed in

    virtual std::shared_ptr<User> me() = 0;
    virtual void onAppPause();
    virtual void onAppQuit();
    // Row-set names with their key columns. Objects that exist already keep the row sets that they were made with.
    virtual void addDef(const std::string &type, const engine::ValueMap &def);
    // The authority's own sign-in with the credentials that the sign-in kinds gathered.
    virtual void authenticate(const engine::ValueMap &credentials, Answer callback) = 0;
    // A whole sign-in run.
    void authenticate(std::function<void(std::shared_ptr<PublishingSession>)> authDone,
                      const engine::Value &promptFor = nullptr);

    Object get(const std::string &id, const std::string &type);
    template <class T> std::shared_ptr<T> get(const std::string &id); // User or Alliance

    std::vector<std::string> getDef(const std::string &type) const;
    std::vector<std::string> getKeys(const std::string &type, const std::string &rowSet) const;
    engine::ValueMap rowSetDefs() const;

    void update(const engine::ValueMap &meta, engine::ValueMap data);
    void remove(const engine::ValueMap &meta);

    std::string serialize(const Object &object) const;
    Object deserialze(std::string_view text, bool reset);

    MarrowenWrite &write() { return *_write; }
    bool isDevice() const { return _isDevice; }

protected:
    explicit MarrowenAuthority(bool isDevice);

private:
    struct Definition;

    bool _isDevice;
    std::map<std::string, Definition> _definitions;
    std::map<std::string, std::map<std::string, Object>> _objects; // by type, then id
    std::unique_ptr<MarrowenWrite> _write;
};
