#include "ui/lists/MonoTray.h"

#include "core/creation/Creation.h"
#include "core/values/Conversion.h"
#include "data/tables/TypeRow.h"
#include "data/tables/ValueLookup.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/ScrollView.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/TapPause.h"
#include "ui/lists/LazyFiller.h"
#include "ui/lists/MonoChicklet.h"
#include "ui/lists/MonoPooler.h"
#include "ui/lists/ScrollToChicklet.h"

using namespace engine;

REGISTER(MonoTray, Component) {
    field("_filters", &MonoTray::_filters);
    field("_loadType", &MonoTray::_loadType);
    field("_blockSize", &MonoTray::_blockSize);
    field("OnAdd", &MonoTray::OnAdd);
    field("OnRemove", &MonoTray::OnRemove);
    field("OnChange", &MonoTray::OnChange);
    field("ChickletTemplateDefault", &MonoTray::ChickletTemplateDefault);
    field("_chickletTemplatePoolPath", &MonoTray::_chickletTemplatePoolPath);
    field("_emptyMessage", &MonoTray::_emptyMessage);
    field("_loadingMessage", &MonoTray::_loadingMessage);
    field("_dispatchToChildren", &MonoTray::_dispatchToChildren);
    method("clear", &MonoTray::clear);
    method("setHorizontalScroll", &MonoTray::setHorizontalScroll);
    method("setVerticalScroll", &MonoTray::setVerticalScroll);
}

REGISTER(MonoTray::Filter, Registered) {
    field("_templateOverride", &Filter::_templateOverride);
    field("_chickletTemplatePoolPath", &Filter::_chickletTemplatePoolPath);
    field("_conditions", &Filter::_conditions);
}

REGISTER(MonoTray::Filter::Condition, Registered) {
    field("_column", &Condition::_column);
    field("_oper", &Condition::_oper);
    field("_value", &Condition::_value);
}

namespace {

constexpr float unitsPerLine = 25;
constexpr std::string_view templateKey = "_prefab";

// The groups inside cells are the cells' own business.
Ref<LayoutGroup> findGroup(const SceneObject &object) {
    if (const auto group = object.component<LayoutGroup>())
        return group;
    for (const SceneObject *child : object.rawChildren())
        if (!child->component<TieInDispatcher>() && !child->component<MonoChicklet>())
            if (const auto group = findGroup(*child))
                return group;
    return nullptr;
}

} // namespace

void MonoTray::created() {
    _r = object().componentAbove<ScrollView>();
    if (_r)
        _r->setWheelSensitivity(unitsPerLine);
    updateMessages();
}

// --- Filling ---

void MonoTray::fillWith(const DataSources &dataSources, Callback onFillComplete) {
    _index = 0;
    switch (_loadType) {
    case LoadType::MonoPooled:
        return fillWithPooled(dataSources, onFillComplete);
    case LoadType::Background:
        return fillWithAsync(dataSources, std::move(onFillComplete), false, 0, false, _blockSize);
    case LoadType::Lazy:
        LazyFiller(this, _blockSize).fillWith(dataSources).fill();
        break;
    case LoadType::None:
        for (const TieInDataSource &dataSource : dataSources)
            addDefaultChicklet(dataSource);
        break;
    }
    if (onFillComplete)
        onFillComplete();
}

void MonoTray::fillWith(const std::vector<std::shared_ptr<MarrowenRow>> &rows) {
    _index = 0;
    for (const auto &row : rows)
        addDefaultChicklet(row);
}

void MonoTray::fillWith(const ValueList &list) {
    _index = 0;
    for (std::size_t i = 0; i < list.size(); ++i)
        if (const Value entry = ValueLookup::Lookup(list[i]); entry.isMap())
            addDefaultChicklet(entry.map());
}

MonoTray::Items MonoTray::fillWith(const TypeRows &typeRows, bool useDefault) {
    _index = 0;
    Items items;
    for (const auto &row : typeRows)
        if (!useDefault)
            addCustomChicklet(row);
        else if (const Item item = addDefaultChicklet(row))
            items.push_back(item);
    return items;
}

MonoTray::Items MonoTray::fillWith(const TypeRows &typeRows,
                                   const std::function<void(Ref<MonoChicklet>)> &initialization) {
    return addRows(typeRows, [&](SceneObject &item) { initialization(item.component<MonoChicklet>()); });
}

MonoTray::Items MonoTray::addRows(const TypeRows &typeRows, const std::function<void(SceneObject &)> &initialization) {
    Items items;
    for (const auto &row : typeRows)
        if (const Item item = addDefaultChicklet(row, row)) {
            items.push_back(item);
            initialization(*item);
        }
    return items;
}

void MonoTray::fillWithTemplate(const DataSources &dataSources, const Ref<Template> &cellTemplate) {
    _index = 0;
    for (const TieInDataSource &dataSource : dataSources)
        addChicklet(make(cellTemplate), -1, true, dataSource);
}

void MonoTray::fillWithPooled(const DataSources &dataSources, const Callback &onFillComplete) {
    for (const TieInDataSource &dataSource : dataSources)
        if (dataSource.hasColumn(templateKey))
            addPooled(dataSource.getString(templateKey), dataSource);
        else
            addDefaultChicklet(dataSource, nullptr, true);
    if (onFillComplete)
        onFillComplete();
}

void MonoTray::fillWithPooled(const DataSources &dataSources, const std::string &path) {
    _loadType = LoadType::MonoPooled;
    for (const TieInDataSource &dataSource : dataSources)
        addPooled(path, dataSource);
}

void MonoTray::addPooled(const std::string &path, const TieInDataSource &dataSource) {
    Item item = reusableChild();
    if (!item && (item = MonoPooler::Get(path)))
        item->setActive(true);
    addChicklet(item, -1, true, dataSource);
}

MonoTray::DataSources MonoTray::fromMaps(const ValueList &list) {
    DataSources dataSources;
    for (const Value &entry : list)
        dataSources.push_back(entry.isMap() ? TieInDataSource(entry.map()) : TieInDataSource());
    return dataSources;
}

// --- Single cells ---

MonoTray::Item MonoTray::addDefaultChicklet(const std::optional<TieInDataSource> &dataSource,
                                            const std::shared_ptr<TypeRow> &row, bool isMonoPooled) {
    Item item = reusableChild();
    if (!item && dataSource && dataSource->hasColumn(templateKey))
        item = Helpers::create(dataSource->getString(templateKey));
    else if (!item)
        item = getTemplate(row, isMonoPooled);
    return addChicklet(item, -1, true, dataSource);
}

MonoTray::Item MonoTray::addCustomChicklet(const std::shared_ptr<TypeRow> &row) {
    return addChicklet(getTemplate(row, false));
}

MonoTray::Item MonoTray::addChicklet(const Item &item, int index, bool sendEvents,
                                     const std::optional<TieInDataSource> &dataSource) {
    if (!item)
        return nullptr;
    if (!handle().exists()) {
        item->destroy();
        return nullptr;
    }
    item->setParent(&cellParent(), false);
    if (index >= 0)
        item->setSiblingIndex(std::size_t(index));
    if (dataSource)
        dispatchTo(*item, *dataSource);
    if (!item) // a cell may find that it has nothing to show
        return nullptr;
    if (sendEvents) {
        OnAdd.raise(item);
        OnChange.raise();
        updateMessages();
    }
    if (const auto cell = item ? item->component<MonoChicklet>() : nullptr)
        cell->wasAddedToTray();
    ++_index;
    return item;
}

void MonoTray::dispatchTo(SceneObject &item, const TieInDataSource &dataSource) {
    if (const auto dispatcher = item.component<TieInDispatcher>())
        dispatcher->dispatch(dataSource);
}

MonoTray::Item MonoTray::reusableChild() {
    const SceneObject &parent = cellParent();
    return _dispatchToChildren && std::size_t(_index) < parent.childCount() ? parent.child(std::size_t(_index))
                                                                            : nullptr;
}

MonoTray::Item MonoTray::getTemplate(const std::shared_ptr<TypeRow> &row, bool isMonopooled) {
    const auto filter =
        std::ranges::find_if(_filters, [&](const Filter &each) { return row && each.checkFilter(*row); });
    const bool isFiltered = filter != _filters.end();
    if (isMonopooled && !_chickletTemplatePoolPath.empty())
        return MonoPooler::Get(isFiltered ? filter->chickletTemplatePoolPath() : _chickletTemplatePoolPath);
    return make(isFiltered ? filter->templateOverride() : ChickletTemplateDefault);
}

MonoTray::Item MonoTray::make(const Ref<Template> &cellTemplate) {
    if (!cellTemplate) {
        if (!std::exchange(_toldOfMissingTemplate, true))
            log::error("The list \"" + std::string(object().name()) + "\" has no template for its cells");
        return nullptr;
    }
    return cellTemplate->make(&cellParent());
}

void MonoTray::remove(const Item &item, bool sendEvents) {
    if (!item)
        return;
    item->setParent(CanvasManager::GetLayer(CanvasManager::Layer::BottomMost));
    TapPause::On(cellParent());
    if (sendEvents) {
        OnRemove.raise(item);
        changedByRemoval();
    }
}

void MonoTray::clear() {
    ++_clears;
    _chickletCache.clear();
    const SceneObject &parent = cellParent();
    const Items items(parent.rawChildren().rbegin(), parent.rawChildren().rend());
    for (const Item &item : items)
        if (_loadType == LoadType::MonoPooled)
            MonoPooler::Return(item);
        else if (item)
            item->destroy();
    changedByRemoval();
}

// The empty look waits a frame, in which the list is often filled again.
void MonoTray::changedByRemoval() {
    OnChange.raise();
    nextFrame([tray = Ref(this)] {
        if (tray)
            tray->updateMessages();
    });
}

// --- Looks and scrolling ---

Ref<LayoutGroup> MonoTray::layout() {
    if (!_grid)
        _grid = findGroup(object());
    return _grid;
}

MonoTray::Item MonoTray::chicklets() {
    return layout() ? &_grid->object() : nullptr;
}

SceneObject &MonoTray::cellParent() {
    return layout() ? _grid->object() : object();
}

void MonoTray::setFilling(bool filling) {
    ++_lastFill;
    _filling = filling;
    updateMessages();
}

void MonoTray::updateMessages() {
    if (_loadingMessage)
        _loadingMessage->setActive(_filling);
    if (_emptyMessage)
        _emptyMessage->setActive(!_filling && cellParent().childCount() == 0);
}

void MonoTray::setHorizontalScroll(bool scrolls) {
    if (_r)
        _r->setHorizontal(scrolls);
}

void MonoTray::setVerticalScroll(bool scrolls) {
    if (_r)
        _r->setVertical(scrolls);
}

void MonoTray::scrollToStart() {
    if (_r)
        _r->setPosition({0, 1});
}

bool MonoTray::shows(const SceneObject &item) const {
    if (!_r)
        return true;
    const Rect window = _r->viewport()->transform().rect();
    return window.contains(centreWithin(item, *_r->viewport()));
}

void MonoTray::scrollToChicklet(const Item &item, PlacementType placementType, Callback callback, bool allowOverShoot,
                                float duration) {
    scrollTo([item] { return item; }, placementType, std::move(callback), allowOverShoot, duration);
}

void MonoTray::scrollToChicklet(int index, PlacementType placementType, Callback callback, bool allowOverShoot,
                                float duration) {
    const auto findItem = [this, place = std::size_t(index)] {
        return place < cellParent().childCount() ? cellParent().child(place) : nullptr;
    };
    scrollTo(findItem, placementType, std::move(callback), allowOverShoot, duration);
}

void MonoTray::scrollTo(std::function<Item()> findItem, PlacementType placementType, Callback callback,
                        bool allowOverShoot, float duration) {
    const Ref<MonoTray> tray = this;
    const Callback arrived = [tray, callback = std::move(callback)] {
        if (tray && callback)
            callback();
    };
    nextFrame([=] {
        if (const Item item = tray ? findItem() : nullptr)
            item->add<ScrollToChicklet>()->setChicklet(placementType, arrived, allowOverShoot, duration);
    });
}

// --- Filters ---

bool MonoTray::Filter::checkFilter(const TypeRow &row) const {
    return !_conditions.empty() &&
           std::ranges::all_of(_conditions, [&](const Condition &each) { return checkCondition(row, each); });
}

bool MonoTray::Filter::checkCondition(const TypeRow &row, const Condition &condition) {
    const std::string &oper = condition.oper();
    if (!row.hasColumn(condition.key()))
        return false;
    if (oper == "=" || oper == "!=")
        return (row.getString(condition.key()) == condition.value()) == (oper == "=");
    const auto order = [&] { return row.getInt(condition.key()) <=> Helpers::ToInt32(condition.value()); };
    return (oper == ">" && order() > 0) || (oper == ">=" && order() >= 0) || (oper == "<" && order() < 0) ||
           (oper == "<=" && order() <= 0);
}
