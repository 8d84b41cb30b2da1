#include "data/tables/TypeDataLoader.h"

#include "core/reporting/Logging.h"
#include "data/rows/Marrowen.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/device/MappedFile.h"
#include "engine/net/Network.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "server/commands/catalogue/SessionCommands.h"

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
    std::size_t length = 0; // of its text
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
    for (const auto &table : TypeSelect::raw())
        hashes.set(table->name(), table->hash());
    return hashes;
}

// Of the tables that the server names, in their order here. Those that its answer changed have no hash yet. Any other
// keeps its own: should the answer have failed to bring its rows, they are asked for again.
ValueMap known(const ValueMap &hashes) {
    ValueMap known;
    for (const auto &table : TypeSelect::raw())
        if (const Value *hash = hashes.find(table->name()))
            known.set(table->name(), table->hash().empty() ? convert::toText(*hash) : table->hash());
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
    if (folder.exists(file)) {
        const MappedFile kept(TypeDataLoader::jsonFilePath());
        state->length = kept.content().size();
        return decode(kept.content());
    }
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

// All tables anew, as they came from the server. Those of the file would lack what it has sent since.
void renewTables() {
    const bool isFileNew = state->version == TypeSelect::version();
    const ValueMap hashes = json::decode(state->summary)[0].map();
    for (const auto &table : std::vector(TypeSelect::raw())) {
        ValueMap rows;
        for (const auto &[key, row] : table->data())
            rows.set(key, row);
        const std::string hash = convert::toText(hashes[table->name()]);
        TypeSelect::registerTable(std::make_shared<TypeTable>(table->name(), rows, hash));
    }
    if (isFileNew)
        state->version = TypeSelect::version();
}

// What goes to the file. Its text may take twenty megabytes: it grows over several frames, so that none is late. The
// first of them comes after the one that has read the tables.
struct Draft {
    unsigned load;
    std::string summary;
    unsigned version;
    std::vector<std::pair<std::string, Value>> tables = {}; // with their hashes and rows
    std::string definitions = {};
    std::size_t written = 0; // tables
    std::string text = R"({"type":{)";
};

void grow(const std::shared_ptr<Draft> &draft) {
    constexpr std::size_t perFrame = 300'000;
    if (draft->load != state->loads)
        return;
    std::string &text = draft->text;
    const std::size_t enough = text.size() + perFrame;
    for (; draft->written < draft->tables.size() && text.size() < enough; ++draft->written) {
        const auto &[name, table] = draft->tables[draft->written];
        text += (draft->written ? "," : "") + json::encode(name) + ":" + json::encode(table);
    }
    if (draft->written < draft->tables.size())
        return nextFrame([draft] { grow(draft); });
    text += draft->definitions;
    Folder::persistent().writeLarge(file, std::move(text));
    state->summary = draft->summary;
    state->version = draft->version;
}

void writeCache(const ValueMap &hashes, unsigned load) {
    const auto draft = std::make_shared<Draft>(Draft{load, summarise(hashes), TypeSelect::version()});
    if (state->summary == draft->summary && state->version == draft->version)
        return;
    for (const auto &[name, hash] : hashes)
        draft->tables.emplace_back(name, ValueMap{{"hash", hash}, {"data", TypeSelect::Select(name)->data()}});
    draft->text.reserve(state->length + state->length / 8); // moving a long text would make a frame late
    draft->definitions = R"(},"defs":)" + json::encode(server().rowSetDefs()) + R"(,"deviceDefs":)" +
                         json::encode(device().rowSetDefs()) + "}";
    nextFrame([draft] { grow(draft); });
}

// While the server's answers are held back, the tables are still the old ones: they must not be kept under the new
// hashes, or they would never be asked for again. A load that began meanwhile keeps its own.
void keep(const ValueMap &hashes, unsigned load) {
    if (!ServerRequest::ProcessResponsesPaused())
        return writeCache(known(hashes), load);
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
    Loaded() ? renewTables() : readCache();
    const unsigned load = ++state->loads;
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

std::string TypeDataLoader::jsonFilePath() {
    return Folder::persistent().path(file);
}

std::string TypeDataLoader::ResourceFilePath() {
    return Folder::resources().path(file);
}
