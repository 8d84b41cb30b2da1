#pragma once

#include "core/config/Config.h"

#include <memory>
#include <vector>

class MarrowenAuthority;
class MarrowenRowSet;

// Brings the device's changed row sets to their files: all at once, two minutes after the first change, and when the
// player leaves the game. Owned by its authority; that of the server never has anything to write.
class MarrowenWrite : public std::enable_shared_from_this<MarrowenWrite> {
public:
    using CloudSave = Config::CloudSaveState;
    static bool CloudSaveEnabled();

    explicit MarrowenWrite(MarrowenAuthority &authority) : _authority(authority) {}

    void becameDirty(std::shared_ptr<MarrowenRowSet> rowSet);
    void scheduleFlush();
    void doScheduled();
    void flush();

private:
    void countFlush();

    MarrowenAuthority &_authority;
    std::vector<std::shared_ptr<MarrowenRowSet>> _dirtyRowSets; // in the order of their first change
    bool _scheduled = false;
};
