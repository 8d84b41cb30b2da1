#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Routine.h"
#include "engine/object/Template.h"
#include "ui/binding/TieInDataSource.h"

namespace engine {
class LayoutGroup;
class ScrollView;
} // namespace engine
class MonoChicklet;

using MonoTrayEvent = engine::BoundEvent<engine::Ref<engine::SceneObject>>;

// A list of cells. Makes each from a template, dispatches its data to it, and puts it into the layout group on or below
// the tray's object. Shows a loading look while it is `filling`, and an empty look while it has no cells.
//
//     <use template="ui/list" name="friends" cell="chicklet/chickletFriend" empty="@NO_FRIENDS"/>
//
//     _tray->clear();
//     _tray->fillWith(Game::Me()->getRowSet("friends")->sort("level", true));
//
// Every fill adds behind the cells that are there. A cell whose template can't be made is left out. Callbacks are
// dropped with the tray. See also `MonoChicklet` for the cells, `MonoTrayFiller` for a list without code, `LazyFiller`
// for a long one, and `ListLoader` for one whose rows come from the server.
class MonoTray : public engine::Component {
    REGISTERED;

public:
    using Item = engine::Ref<engine::SceneObject>;
    using Items = std::vector<Item>;
    using DataSources = std::vector<TieInDataSource>;
    using TypeRows = std::vector<std::shared_ptr<TypeRow>>;
    using Callback = std::function<void()>;

    // How `fillWith` of data sources proceeds: all at once; in blocks as the end of the list comes into view; a block
    // a frame; with cells from `MonoPooler`.
    enum class LoadType { None, Lazy, Background, MonoPooled };
    // Where a cell is scrolled to. Only `Top` differs from the middle of the window.
    enum class PlacementType { Top, Center, Left };
    class Filter;
    class LazyFiller;
    class HolderUpdate;
    class ScrollToChicklet;

    // --- Filling ---

    // Follows the load type. A lazy fill calls back at once, before the first cell exists.
    void fillWith(const DataSources &dataSources, Callback onFillComplete = nullptr);
    void fillWith(const std::vector<std::shared_ptr<MarrowenRow>> &rows);
    void fillWith(const engine::ValueList &list); // of maps; anything else is skipped
    // Without `useDefault` the filters choose the templates, the cells get no data, and none is returned.
    Items fillWith(const TypeRows &typeRows, bool useDefault);
    // The filters choose the templates, and each cell is handed on: as `MonoChicklet`, or as its component T.
    Items fillWith(const TypeRows &typeRows, const std::function<void(engine::Ref<MonoChicklet>)> &initialization);
    template <class T> Items fillWith(const TypeRows &typeRows,
                                      const std::type_identity_t<std::function<void(engine::Ref<T>)>> &initialization) {
        _index = 0;
        return addRows(typeRows, [&](engine::SceneObject &item) { initialization(item.component<T>()); });
    }
    void fillWithTemplate(const DataSources &dataSources, const engine::Ref<engine::Template> &cellTemplate);
    void fillWithPooled(const DataSources &dataSources, const Callback &onFillComplete);
    void fillWithPooled(const DataSources &dataSources, const std::string &path); // makes this a pooled tray

    // Builds the cells over several frames. The first block is shown as soon as it is whole; with a block size of -1
    // all cells are shown at the end. With `cache`, the cells are kept under the id and hidden when another id is
    // filled, so that going back to a tab shows its cells at once; the callbacks of a hidden fill don't come.
    void fillWithAsync(DataSources dataSources, Callback callback = nullptr, bool cache = false, int cacheId = 0,
                       bool forceRefresh = false, int blockSize = -1, Callback blockReadyCallback = nullptr);
    void fillWithAsync(const engine::ValueList &list, Callback callback = nullptr, bool cache = false, int cacheId = 0,
                       bool forceRefresh = false);
    bool isCached(int key) const { return _chickletCache.contains(key); }
    bool hasCached(int id) const { return isCached(id); }
    const Items *cachedChicklets(int key) const; // null when there is no such list
    const Items *getCached(int id) const { return cachedChicklets(id); }
    int cacheCount(int key) const;
    void disableCachedChicklets();

    // --- Single cells ---

    // From the template that the data names as "_prefab", or else the one that the filters choose for the row.
    Item addDefaultChicklet(const std::optional<TieInDataSource> &dataSource = {},
                            const std::shared_ptr<TypeRow> &row = nullptr, bool isMonoPooled = false);
    Item addCustomChicklet(const std::shared_ptr<TypeRow> &row); // gets no data
    // Takes in an object that exists, at that place or, with -1, at the end.
    Item addChicklet(const Item &item, int index = -1, bool sendEvents = true,
                     const std::optional<TieInDataSource> &dataSource = {});
    Item getTemplate(const std::shared_ptr<TypeRow> &row, bool isMonopooled); // a new cell, not yet added
    // The cell stays where it is on the screen, on the bottom layer; the caller disposes of it.
    void remove(const Item &item, bool sendEvents = true);
    // Also ends the fills that are under way. `OnRemove` isn't raised.
    void clear();

    // --- Looks and scrolling ---

    engine::SceneObject &cellParent(); // the layout group's object, or else the tray's own
    Item chicklets();                  // the same, but null without a layout group
    engine::Ref<engine::LayoutGroup> layout();
    bool filling() const { return _filling; }
    void setFilling(bool filling);
    void updateMessages();
    void setHorizontalScroll(bool scrolls);
    void setVerticalScroll(bool scrolls);
    void scrollToStart();                              // at once, before it shows something else
    bool shows(const engine::SceneObject &item) const; // whether the cell's middle lies in the window
    // Begins two frames later, when new cells have their places. Nothing happens for a cell that isn't there by then.
    void scrollToChicklet(const Item &item, PlacementType placementType = PlacementType::Center,
                          Callback callback = nullptr, bool allowOverShoot = false, float duration = 1);
    void scrollToChicklet(int index, PlacementType placementType = PlacementType::Center, Callback callback = nullptr,
                          bool allowOverShoot = false, float duration = 1);

    void created() override;

    MonoTrayEvent OnAdd;
    MonoTrayEvent OnRemove;
    engine::BoundEvent<> OnChange; // after either, and after `clear`
    engine::Ref<engine::Template> ChickletTemplateDefault;

private:
    struct BackgroundFill;

    static void dispatchTo(engine::SceneObject &item, const TieInDataSource &dataSource);
    static DataSources fromMaps(const engine::ValueList &list);
    Item reusableChild();
    Item make(const engine::Ref<engine::Template> &cellTemplate);
    Items addRows(const TypeRows &typeRows, const std::function<void(engine::SceneObject &)> &initialization);
    void addPooled(const std::string &path, const TieInDataSource &dataSource);
    void changedByRemoval();
    // Of fills that overlap, the last one ends the loading look.
    int beginFill();
    void endFill(int number);
    engine::Routine fillInBackground(BackgroundFill fill);
    void scrollTo(std::function<Item()> findItem, PlacementType placementType, Callback callback, bool allowOverShoot,
                  float duration);

    std::vector<Filter> _filters; // the first that a row passes chooses its template
    LoadType _loadType = LoadType::None;
    int _blockSize = 30;
    std::string _chickletTemplatePoolPath;
    Item _emptyMessage;
    Item _loadingMessage;
    bool _dispatchToChildren = false; // the cells that the template holds are used before new ones are made

    engine::Ref<engine::LayoutGroup> _grid;
    engine::Ref<engine::ScrollView> _r;
    bool _filling = false;
    int _index = 0;  // cells added since a fill began
    int _clears = 0; // a fill that is under way ends when this changes
    int _lastFill = 0;
    bool _toldOfMissingTemplate = false;
    std::map<int, Items> _chickletCache;
    std::map<int, engine::RoutineRun> _cachedFills;
    int _cachedActive = 0;
};

// Chooses another template for the rows of a game table that meet all its conditions; without any it chooses none.
//
//     <_filters><Filter _templateOverride="chicklet/chickletRare">
//         <_conditions><Condition _column="rarity" _oper=">" _value="2"/></_conditions>
//     </Filter></_filters>
class MonoTray::Filter : public engine::Registered {
    REGISTERED;

public:
    // "=" and "!=" compare texts; ">", ">=", "<" and "<=" whole numbers.
    class Condition : public engine::Registered {
        REGISTERED;

    public:
        const std::string &key() const { return _column; }
        const std::string &oper() const { return _oper; }
        const std::string &value() const { return _value; }

    private:
        std::string _column;
        std::string _oper = "=";
        std::string _value;
    };

    const engine::Ref<engine::Template> &templateOverride() const { return _templateOverride; }
    const std::string &chickletTemplatePoolPath() const { return _chickletTemplatePoolPath; }
    bool checkFilter(const TypeRow &row) const;
    static bool checkCondition(const TypeRow &row, const Condition &condition);

private:
    engine::Ref<engine::Template> _templateOverride;
    std::string _chickletTemplatePoolPath;
    std::vector<Condition> _conditions;
};
