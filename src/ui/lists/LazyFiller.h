#pragma once

#include "ui/lists/MonoTray.h"

// Fills a long list in blocks: the first in the next frame, each further one when the end of the list comes into view.
// It goes on by itself; keep a copy only to add the rest at once. Copies share one queue.
//
//     MonoTray::LazyFiller(_tray).clear().fillWith(letters->sort("send_time", true)).fill();
//
// All cells come from one template. The tray's filters and a "_prefab" count only when it has no default template.
class MonoTray::LazyFiller {
public:
    explicit LazyFiller(const engine::Ref<MonoTray> &tray, int blockSize = 30);

    LazyFiller &usingChicklet(const engine::Ref<engine::Template> &cellTemplate);
    LazyFiller &clear(); // `fill` empties the tray first, and the list is seen from its start
    // For cells that take long to make: a block is spread over frames, so many cells in each.
    LazyFiller &perFrame(int cells);

    // These only queue: data sources, rows of a game table or of the player, or a list of maps.
    template <class Row> LazyFiller &fillWith(const std::vector<Row> &rows) {
        for (const Row &row : rows)
            addDataSource(row);
        return *this;
    }
    LazyFiller &fillWith(const engine::ValueList &list) { return fillWith(fromMaps(list)); }
    void addDataSource(const TieInDataSource &dataSource);

    void fill();
    // The list goes on under the player's eyes: these are its rows now, told apart by that key. Rows that stay keep
    // their cells and places; the others lose or get theirs, a new one above the window rather than within it.
    void follow(const DataSources &rows, std::string_view key);
    // For a search, which needs all cells.
    void addRemainingQueue();
    bool queueEmpty() const; // every row has its cell

    engine::Event<Item> &OnChickletRendered();

private:
    class Queue;

    std::shared_ptr<Queue> _queue;
};

// The invisible last cell of a list that has more rows to come. Calls back in every frame in which it is in view.
class MonoTray::HolderUpdate : public engine::Component {
    REGISTERED;

public:
    void update() override;

    Callback callback;
};
