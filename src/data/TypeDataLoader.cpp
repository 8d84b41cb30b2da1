#include "data/TypeDataLoader.h"

#include "core/Logging.h"
#include "data/Marrowen.h"
#include "data/MarrowenAuthority.h"
#include "data/TypeSelect.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/device/MappedFile.h"
#include "engine/net/Network.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/SessionCommands.h"

using namespace engine;

namespace {

// On this device, and among the assets for the very first start.
const char file[] = "typeData.json";

struct State {
    unsigned loads = 0;
    Event<> onLoaded;
    // What the file holds: which tables with which hashes, and the state of the tables then.
    std::string summary;
    unsigned version = 0;
};
Static<State> state;

MarrowenAuthority &server() {
    return Marrowen::GetAuthority(Marrowen::AuthorityType::Server);
}

MarrowenAuthority &device() {
    return Marrowen::GetAuthority(Marrowen::AuthorityType::Device);
}

ValueMap hashes() {
    ValueMap hashes;
    for (const std::string &name : TypeSelect::tableList())
        hashes.set(name, TypeSelect::Select(name)->hash());
    return hashes;
}

// Of the tables that the server names, in their order here.
ValueMap known(const ValueMap &hashes) {
    ValueMap known;
    for (const std::string &name : TypeSelect::tableList())
        if (const Value *hash = hashes.find(name))
            known.set(name, convert::toText(*hash));
    return known;
}

std::string summarise(const ValueMap &hashes) {
    return json::encode(ValueList{hashes, server().rowSetDefs(), device().rowSetDefs()});
}

Value decode(std::string_view text) {
    std::string error;
    const Value content = json::decode(text, &error);
    if (!error.empty())
        log::error("The kept game tables can't be read: " + error);
    return content;
}

Value readFile() {
    const Folder &folder = Folder::persistent();
    if (folder.exists(file))
        return decode(MappedFile(folder.path(file)).content());
    const std::string seed = Folder::resources().read(file).value_or("{}");
    folder.write(file, seed);
    return decode(seed);
}

void define(MarrowenAuthority &authority, const Value &definitions) {
    for (const auto &[type, rowSets] : definitions.map())
        authority.addDef(std::string(type), rowSets.map());
}

void readCache() {
    const Value content = readFile();
    ValueMap kept;
    for (const auto &[name, table] : content["type"].map()) {
        const std::string hash = convert::toText(table["hash"]);
        TypeSelect::registerTable(std::make_shared<TypeTable>(std::string(name), table["data"].map(), hash));
        kept.set(name, hash);
    }
    define(server(), content["defs"]);
    define(device(), content["deviceDefs"]);
    state->summary = summarise(kept);
    state->version = TypeSelect::version();
}

void writeCache(const ValueMap &hashes) {
    const std::string summary = summarise(hashes);
    if (state->summary == summary && state->version == TypeSelect::version())
        return;
    ValueMap tables;
    for (const auto &[name, hash] : hashes)
        tables.set(name, ValueMap{{"hash", hash}, {"data", TypeSelect::Select(name)->data()}});
    const ValueMap content{{"type", tables}, {"defs", server().rowSetDefs()}, {"deviceDefs", device().rowSetDefs()}};
    if (!Folder::persistent().write(file, json::encode(content)))
        return;
    state->summary = summary;
    state->version = TypeSelect::version();
}

// While the server's answers are held back, the tables are still the old ones: they must not be kept under the new
// hashes, or they would never be asked for again. A load that began meanwhile has put old tables back and keeps its
// own.
void keep(const ValueMap &hashes, unsigned load) {
    if (!ServerRequest::ProcessResponsesPaused())
        return writeCache(known(hashes));
    nextFrame([hashes, load] {
        if (load == state->loads)
            keep(hashes, load);
    });
}

void complete(const std::function<void()> &callback) {
    if (callback)
        callback();
    state->onLoaded.raise();
}

} // namespace

TypeDataLoader::TypeDataLoader(std::function<void()> callback, bool force) {
    if (Loaded() && !force) {
        Helpers::Log("Type Data Has Already Been Loaded.  This should only ever be called once!");
        if (callback)
            callback();
        return;
    }
    const unsigned load = ++state->loads;
    readCache();
    if (!Network::isReachable()) {
        complete(callback);
        return;
    }
    ServerBase::TypesGetCachable(hashes(), [callback, load](const ServerRequest::Ref &request) {
        // An answer without hashes is a refusal: what is kept stays.
        if (const Value hashes = request->parsed()["hashes"]; hashes.isMap())
            keep(hashes.map(), load);
        complete(callback);
    });
}

bool TypeDataLoader::Loaded() {
    return state->loads > 0;
}

Event<> &TypeDataLoader::OnTypeDataLoaded() {
    return state->onLoaded;
}
