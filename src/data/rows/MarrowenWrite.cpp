/*
 * Collects changed row sets in one list and empties it in a single flush. The first change starts
 * the timer; later ones just join the list. A flush called directly leaves the timer running,
 * which then finds an empty list or writes newer changes early. Row sets of an authority other
 * than the device's stay unwritten.
 */
#include "data/rows/MarrowenWrite.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "engine/object/Waiting.h"
#include "engine/services/HostPage.h"
#include "engine/services/Service.h"
#include "server/commands/catalogue/SessionCommands.h"

using namespace engine;

bool MarrowenWrite::CloudSaveEnabled() {
    return Config::CloudSave() == CloudSave::Enabled;
}

void MarrowenWrite::becameDirty(std::shared_ptr<MarrowenRowSet> rowSet) {
    _dirtyRowSets.push_back(std::move(rowSet));
    scheduleFlush();
}

void MarrowenWrite::scheduleFlush() {
    if (_scheduled)
        return;
    _scheduled = true;
    after(120, this, [this] { doScheduled(); });
}

void MarrowenWrite::doScheduled() {
    _scheduled = false;
    flush();
}

void MarrowenWrite::flush() {
    if (!_authority.isDevice() || _dirtyRowSets.empty())
        return;
    // Comes before the list is taken, so that the row set holding the count is still in it.
    countFlush();
    // What can't be written now joins the next list.
    for (const auto &rowSet : std::exchange(_dirtyRowSets, {}))
        rowSet->deviceAuthorityWrite();
    // Emscripten keeps files in memory; `false` copies them to the persistent storage, so this
    // must follow the writes.
    Service<HostPage>::get().run("FS.syncfs(false, function (err) {});");
    if (CloudSaveEnabled() && Game::Me())
        ServerBase::CloudSave(nullptr);
}

// Tells the newer of two copies of the player's data. The count itself goes to the file with this very flush.
void MarrowenWrite::countFlush() {
    static constexpr std::string_view sequence = "cloud_save_sequence";
    const auto player = Game::DeviceMe();
    const auto rowSet = player ? player->getRowSet("users") : nullptr;
    if (rowSet)
        rowSet->getOrCreate({""})->set(sequence, reading::integer(std::int64_t(player->getInt(sequence)) + 1));
}
