#pragma once

#include "data/rows/MarrowenObject.h"

#include <functional>
#include <map>

class Alliance;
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
    // A User or an Alliance; none for any other class.
    template <class T> std::shared_ptr<T> get(const std::string &id) {
        if constexpr (std::is_same_v<T, User>)
            return std::dynamic_pointer_cast<T>(get(id, "user"));
        else if constexpr (std::is_same_v<T, Alliance>)
            return std::dynamic_pointer_cast<T>(get(id, "alliance"));
        else
            return nullptr;
    }

    std::vector<std::string> getDef(const std::string &type) const; // the names of its row sets
    std::vector<std::string> getKeys(const std::string &type, const std::string &rowSet) const; // the key columns
    engine::ValueMap rowSetDefs() const; // all definitions, by object type

    void update(const engine::ValueMap &meta, engine::ValueMap data);
    void remove(const engine::ValueMap &meta);

    std::string serialize(const Object &object) const;
    Object deserialze(std::string_view text, bool reset);

    MarrowenWrite &write() { return *_write; }
    bool isDevice() const { return _isDevice; }

protected:
    explicit MarrowenAuthority(bool isDevice);

private:
    Object make(const std::string &id, const std::string &type);

    bool _isDevice;
    std::map<std::string, engine::ValueMap> _definitions;          // by object type: row sets with their key columns
    std::map<std::string, std::map<std::string, Object>> _objects; // by type, then id
    std::shared_ptr<MarrowenWrite> _write;
};
