/*
 * Turns a plan into a sorted list of entries and makes their cells on demand. `process` passes a
 * map to `fillWith`, which destroys the old cells, collects offers and extras in `_display`, sorts
 * them and calls `fill`, where a subclass picks entries and builds them with `create`. `_objects`
 * remembers the cell of an entry so that `cellOf` finds it again, and `_data` keeps the plan for
 * cells that are made later.
 */
#include "shop/layouts/ShopDisplay.h"

#include "core/creation/Creation.h"
#include "data/rows/Reading.h"
#include "engine/object/Register.h"
#include "shop/items/ShopItem.h"
#include "shop/layouts/ShopData.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

REGISTER(ShopDisplay, Component) {
    field("_defaultTemplate", &ShopDisplay::_defaultTemplate);
    field("_allowTemplateOverrides", &ShopDisplay::_allowTemplateOverrides);
    field("_displayItems", &ShopDisplay::_displayItems);
}

REGISTER(ShopDisplay::DisplayItem, Registered) {
    field("_priority", &DisplayItem::_priority);
    field("template", &DisplayItem::_template);
}

// From the path if there is one, else from the template. Null, too, for a cell that destroys itself at its data.
static ShopDisplay::Cell makeCell(const std::string &path, const Ref<Template> &otherwise,
                                  const ShopDisplay::Cell &parent, const TieInDataSource &data) {
    const ShopDisplay::Cell cell = !path.empty() ? Helpers::create(path, {}, parent)
                                   : otherwise   ? otherwise->make(parent)
                                                 : nullptr;
    if (const auto dispatcher = cell ? cell->component<TieInDispatcher>() : nullptr)
        dispatcher->dispatch(data);
    return cell;
}

ShopDisplay::DisplayItem::DisplayItem(const ValueMap &data)
    : _priority(reading::integer(data["_priority"])), _templatePath(convert::toText(data["_prefab"])), _data(data) {}

ShopDisplay::Cell ShopDisplay::DisplayItem::create(const Cell &parent) const {
    // An item from the plan brings a path and its map; one from `_displayItems` brings a template
    // and an empty map.
    return makeCell(_templatePath, _template, parent, _data);
}

bool ShopDisplay::Entry::isUsable() const {
    return !offer || offer->available();
}

void ShopDisplay::process(const Value &data) {
    if (data.isMap())
        fillWith(data.map());
}

void ShopDisplay::fillWith(ValueMap data) {
    // The map is emptied before the cells are destroyed, so that whatever runs meanwhile finds no
    // old cell through `cellOf`.
    for (const auto &[entry, cell] : std::exchange(_objects, {}))
        if (cell)
            cell->destroy();
    _data = data;
    _shopItems = Helpers::ParseShopData(data);
    _display.clear();
    for (const auto &offer : _shopItems)
        _display.push_back({.offer = offer});
    for (const Value &extra : data["_chicklets"].list())
        if (extra.isMap())
            _display.push_back({.extra = std::make_shared<DisplayItem>(extra.map())});
    for (const DisplayItem &extra : _displayItems)
        _display.push_back({.extra = std::make_shared<DisplayItem>(extra)});
    if (data.has("_prefab"))
        _templatePath = convert::toText(data["_prefab"]);
    // Stable, so that equal priorities keep the order of collecting: sales, items, the plan's
    // extras, then the layout's own.
    std::ranges::stable_sort(_display, [](const Entry &x, const Entry &y) { return sorter(x, y) < 0; });
    fill();
}

int ShopDisplay::sorter(const Entry &x, const Entry &y) {
    const int a = getPriorityY(x), b = getPriorityY(y);
    if (a == b)
        return 0;
    // Priorities 3, -1 and 5 end as -1, 5, 3. The test of `b` is needed because 5 > -1 would
    // otherwise put 5 before the leader.
    return a == -1 || (b != -1 && a > b) ? -1 : 1;
}

int ShopDisplay::getPriorityY(const Entry &entry) {
    return entry.offer ? entry.offer->priority() : entry.extra ? entry.extra->priority() : -1;
}

ShopDisplay::Cell ShopDisplay::create(const Entry &entry, const std::string &templatePath) {
    if (!handle().exists())
        return nullptr;
    const Cell cell = entry.offer ? createOffer(*entry.offer, templatePath) : entry.extra->create(&object());
    if (!cell)
        return nullptr;
    // A cell that hangs on one point keeps its size: without offsets it would have none.
    Transform &place = cell->transform();
    // 1 on an axis that is stretched between two anchors, else 0. A width stretched from 0 to 1
    // loses its offset and fits the parent, while a height with both anchors at 0.5 stays.
    const glm::vec2 stretches = glm::vec2(glm::notEqual(place.anchorMin(), place.anchorMax()));
    place.setSizeDelta(place.sizeDelta() * (1.0f - stretches));
    place.setAnchoredPosition({0, 0});
    place.setScale(1);
    return _objects[entry] = cell;
}

ShopDisplay::Cell ShopDisplay::createOffer(ShopItem &offer, const std::string &templatePath) {
    TieInDataSource data = offer.getDataSource();
    const ValueMap overrides = _data["_chicklet_display"].map();
    for (const auto &[key, value] : overrides)
        data.set(key, value);
    data.merge(_data["_item_data"], false);

    std::string path;
    if (_allowTemplateOverrides) {
        // With the suffix `_small` the offer's own path is sought under `_prefab_small`. The
        // caller's path wins over it, and it wins over the plan's; if all are empty, `makeCell`
        // takes `_defaultTemplate`.
        const std::string key = "_prefab" + convert::toText(_data["_prefab_suffix"]);
        const std::string own = data.hasColumn(key) ? data.getString(key) : "";
        path = !templatePath.empty() ? templatePath : !own.empty() ? own : _templatePath;
    }
    return makeCell(path, _defaultTemplate, &object(), data);
}

ShopDisplay::Cell ShopDisplay::cellOf(const Entry &entry) const {
    const auto known = _objects.find(entry);
    return known == _objects.end() ? nullptr : known->second;
}

int ShopDisplay::inRange(int index) const {
    const int count = int(_display.size());
    return index >= count ? 0 : index < 0 ? count - 1 : index;
}

std::optional<int> ShopDisplay::usableFrom(int index, int step) const {
    // Each place is tried once at most, so the search ends even if nothing is usable: with 4
    // entries, from place 2 in steps of 1, it tries 2, 3, 0, 1. An empty list gives no value.
    for (std::size_t tried = 0; tried < _display.size(); ++tried, index += step)
        if (index = inRange(index); _display[std::size_t(index)].isUsable())
            return index;
    return {};
}
