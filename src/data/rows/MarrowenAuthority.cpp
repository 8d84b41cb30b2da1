/*
 * Keeps the game's objects by type and id, along with the definitions of their row sets. Updates,
 * removals and stored texts all reach an object through get, which makes it if need be, so they
 * work on the same instance that other holders of it see. Pausing and quitting flush the
 * authority's MarrowenWrite.
 */
#include "data/rows/MarrowenAuthority.h"

#include "core/config/Config.h"
#include "data/rows/MarrowenWrite.h"
#include "engine/base/Static.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "platform/signin/PublishingEngine.h"

using namespace engine;

namespace {

// One switch for both kinds of authority, on until it is set otherwise.
Static<bool> sendEvents([] { return true; });

std::vector<std::string> texts(const ValueList &list) {
    std::vector<std::string> texts;
    texts.reserve(list.size());
    for (const Value &value : list)
        texts.emplace_back(value.text());
    return texts;
}

} // namespace

MarrowenAuthority::MarrowenAuthority(bool isDevice)
    : _isDevice(isDevice), _write(std::make_shared<MarrowenWrite>(*this)) {}

MarrowenAuthority::~MarrowenAuthority() = default;

bool MarrowenAuthority::SEND_EVENTS() {
    return *sendEvents;
}

void MarrowenAuthority::setSEND_EVENTS(bool send) {
    *sendEvents = send;
}

void MarrowenAuthority::onAppPause() {
    _write->flush();
}

void MarrowenAuthority::onAppQuit() {
    _write->flush();
}

void MarrowenAuthority::addDef(const std::string &type, const ValueMap &def) {
    ValueMap rowSets;
    for (const auto &[rowSet, columns] : def) {
        ValueList keys;
        // Keys are turned into text here because getKeys reads them back with text().
        for (const Value &column : columns.list())
            keys.add(convert::toText(column));
        rowSets.set(rowSet, keys);
    }
    // Replaces the type's whole definition: row sets that the new one doesn't name are no longer
    // defined.
    _definitions.insert_or_assign(type, rowSets);
}

void MarrowenAuthority::authenticate(std::function<void(std::shared_ptr<PublishingSession>)> authDone,
                                     const Value &promptFor) {
    PublishingEngine(std::move(authDone), *this, promptFor); // the run keeps itself until it is done
}

MarrowenAuthority::Object MarrowenAuthority::get(const std::string &id, const std::string &type) {
    // An unknown id gets an empty slot first, which is then filled; later calls with the same type
    // and id find the same object.
    Object &object = _objects[type][id];
    if (!object)
        object = make(id, type);
    // Runs at each get, also for an object that was there before, so on the device create() must
    // bear being repeated.
    if (_isDevice)
        object->create();
    return object;
}

MarrowenAuthority::Object MarrowenAuthority::make(const std::string &id, const std::string &type) {
    // Types with an entry in the map are built by their own function, the others become a plain
    // MarrowenObject.
    if (const auto own = Config::MarrowenObjectMap().find(type); own != Config::MarrowenObjectMap().end())
        return own->second(id, type, *this);
    return std::make_shared<MarrowenObject>(id, type, *this);
}

// Gives the names of the type's row sets, or an empty list for a type without a definition.
std::vector<std::string> MarrowenAuthority::getDef(const std::string &type) const {
    std::vector<std::string> names;
    if (const auto found = _definitions.find(type); found != _definitions.end())
        for (const auto &[rowSet, keys] : found->second)
            names.emplace_back(rowSet);
    return names;
}

std::vector<std::string> MarrowenAuthority::getKeys(const std::string &type, const std::string &rowSet) const {
    const auto found = _definitions.find(type);
    // An undefined type has no keys; the check also keeps found from being used at the end of the
    // map.
    return found == _definitions.end() ? std::vector<std::string>() : texts(found->second[rowSet].list());
}

ValueMap MarrowenAuthority::rowSetDefs() const {
    ValueMap definitions;
    for (const auto &[type, rowSets] : _definitions)
        definitions.set(type, rowSets);
    return definitions;
}

void MarrowenAuthority::update(const ValueMap &meta, ValueMap data) {
    get(convert::toText(meta["object_id"]), convert::toText(meta["object"]))->update(meta, std::move(data));
}

// An object that isn't known yet is made first, even for a removal.
void MarrowenAuthority::remove(const ValueMap &meta) {
    get(convert::toText(meta["object_id"]), convert::toText(meta["object"]))->remove(meta);
}

std::string MarrowenAuthority::serialize(const Object &object) const {
    // Type and id go along with the data, because deserialze finds its object by them.
    return json::encode(ValueMap{{"type", object->type()}, {"id", object->id()}, {"data", object->nativeData()}});
}

MarrowenAuthority::Object MarrowenAuthority::deserialze(std::string_view text, bool reset) {
    const Value stored = json::decode(text);
    // The data goes into the object that is already known under this id, so whoever holds it sees
    // the restored content.
    Object object = get(convert::toText(stored["id"]), convert::toText(stored["type"]));
    // The reset has to come before the stored data is set, or it would act on what was just
    // restored.
    if (reset)
        object->reset();
    object->setNativeData(stored["data"].map());
    return object;
}
