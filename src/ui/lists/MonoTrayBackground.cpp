// The fills of a `MonoTray` that go on over several frames, and the cells that they keep.
#include "ui/lists/MonoTray.h"

using namespace engine;

struct MonoTray::BackgroundFill {
    DataSources dataSources;
    Callback callback;
    std::optional<int> cacheId;
    int blockSize; // -1: nothing is shown before the end
    Callback blockReadyCallback;
    Items items; // at first those of the cache
    bool isShowing = false;

    // False once the cells of another cache id are shown instead.
    bool isWanted(const MonoTray &tray) const { return !cacheId || *cacheId == tray._cachedActive; }
    // Asks for one cell more than the block holds: with a block size of 10, the eleventh cell
    // makes it true. A list of exactly 10 is first shown by the `show` at the end of the fill.
    bool hasFirstBlock() const { return blockSize != -1 && std::ssize(items) > blockSize; }
    void show(const MonoTray &tray);
};

namespace {

void setActive(const MonoTray::Items &items, bool active) {
    for (const MonoTray::Item &item : items)
        if (item)
            item->setActive(active);
}

} // namespace

// Can run twice for one fill, at the first block and at the end, so the callback is moved out
// before it is called and comes once at most. When another id is on display, this switches the
// cells off instead.
void MonoTray::BackgroundFill::show(const MonoTray &tray) {
    isShowing = true;
    setActive(items, isWanted(tray));
    if (isWanted(tray) && blockReadyCallback)
        guarded(std::exchange(blockReadyCallback, nullptr));
}

void MonoTray::fillWithAsync(const ValueList &list, Callback callback, bool cache, int cacheId, bool forceRefresh) {
    fillWithAsync(fromMaps(list), std::move(callback), cache, cacheId, forceRefresh);
}

void MonoTray::fillWithAsync(DataSources dataSources, Callback callback, bool cache, int cacheId, bool forceRefresh,
                             int blockSize, Callback blockReadyCallback) {
    _index = 0;
    BackgroundFill fill{std::move(dataSources), std::move(callback), {}, blockSize, std::move(blockReadyCallback), {}};
    if (!cache) {
        run(fillInBackground(std::move(fill)));
        return;
    }
    _cachedFills[cacheId].stop(); // two fills of one id would build the same cells twice
    if (forceRefresh && isCached(cacheId))
        for (const Item &item : std::exchange(_chickletCache[cacheId], {}))
            if (item)
                item->destroy();
    // Must come before `_cachedActive` changes, since it hides the cells of the id that is stored
    // there.
    disableCachedChicklets();
    _cachedActive = cacheId;
    fill.cacheId = cacheId;
    // Kept cells stay as they are and don't get the new data. With 12 of them and 40 data sources,
    // the fill goes on at the thirteenth source.
    if (const Items *kept = cachedChicklets(cacheId))
        fill.items = *kept;
    _cachedFills[cacheId] = run(fillInBackground(std::move(fill)));
}

// The fill is taken by value because the coroutine runs on after its caller has returned; a
// reference would dangle.
Routine MonoTray::fillInBackground(BackgroundFill fill) {
    const int clears = _clears;
    const int number = beginFill();
    const int perFrame = std::max(1, fill.blockSize == -1 ? _blockSize : fill.blockSize);
    if (fill.hasFirstBlock() || (!fill.items.empty() && fill.items.size() == fill.dataSources.size()))
        fill.show(*this);

    // With a block size of 10, the first frame makes up to 11 cells and later ones up to 10: one
    // right after the wait and 9 more from `room`.
    int room = perFrame + 1; // the first block counts as whole when the next has begun
    for (std::size_t next = fill.items.size(); next < fill.dataSources.size(); ++next) {
        if (room-- == 0) {
            co_await frame();
            room = perFrame - 1;
        }
        if (clears != _clears)
            break;
        const Item item = addDefaultChicklet();
        if (!item)
            continue;
        fill.items.push_back(item);
        if (fill.cacheId)
            _chickletCache[*fill.cacheId].push_back(item);
        // A fill doesn't stop when another id is shown. It goes on adding to its cache, with the
        // new cells inactive.
        item->setActive(fill.isShowing && fill.isWanted(*this));
        dispatchTo(*item, fill.dataSources[next]);
        if (!fill.isShowing && fill.hasFirstBlock())
            fill.show(*this);
    }

    co_await frame();
    fill.show(*this);
    endFill(number);
    if (fill.isWanted(*this) && fill.callback)
        fill.callback();
}

int MonoTray::beginFill() {
    setFilling(true);
    return _lastFill;
}

void MonoTray::endFill(int number) {
    if (number == _lastFill)
        setFilling(false);
}

const MonoTray::Items *MonoTray::cachedChicklets(int key) const {
    const auto found = _chickletCache.find(key);
    return found == _chickletCache.end() ? nullptr : &found->second;
}

int MonoTray::cacheCount(int key) const {
    return isCached(key) ? int(cachedChicklets(key)->size()) : 0;
}

// Only hides; the cells stay in the cache and `_cachedActive` keeps its id, so a fill still
// running for that id can show them again.
void MonoTray::disableCachedChicklets() {
    if (const Items *shown = cachedChicklets(_cachedActive))
        setActive(*shown, false);
}
