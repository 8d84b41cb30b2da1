#pragma once

#include "engine/object/Template.h"
#include "engine/value/ValueMap.h"
#include "ui/binding/ITieInReceiver.h"

#include <map>
#include <optional>

class ShopItem;

// The base of the layouts that show offers chosen by data, on any screen: `ShopTray`, `ShopQueue` and `ShopCarousel`.
// A receiver beside it hands it a plan, a map in which every key may be left out:
//
//     _shop_items, _shop_categories   ids of "shop_items", and values of their column "category"
//     _sale_ids, _sale_themes         ids of sales and of their themes
//     _chicklets                      maps for cells that are no offers; see `DisplayItem`
//     _chicklet_display, _item_data   maps for every offer's data: one goes before its own, the other behind
//     _prefab, _prefab_suffix         with `_allowTemplateOverrides`: the cell of all offers but those whose data name
//                                     one under "_prefab" and the suffix
//
//     <object name="offers"><ShopTray _defaultTemplate="chicklet/chickletShopTile"/>
//                           <TieInReceiver _applyTo="ITieInReceiver"/></object>
class ShopDisplay : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    using Cell = engine::Ref<engine::SceneObject>;

    // An entry that is no offer, such as a banner. Its map names "_prefab" and "_priority", and is its cell's data.
    class DisplayItem : public engine::Registered {
        REGISTERED;

    public:
        DisplayItem() = default;
        explicit DisplayItem(const engine::ValueMap &data);

        int priority() const { return _priority; }
        Cell create(const Cell &parent) const; // null without a template

    private:
        int _priority = 0;
        engine::Ref<engine::Template> _template;
        std::string _templatePath;
        engine::ValueMap _data;
    };

    // Either an offer or an extra.
    struct Entry {
        std::shared_ptr<ShopItem> offer = {};
        std::shared_ptr<DisplayItem> extra = {};

        bool isUsable() const; // an extra, or an offer that is available
        auto operator<=>(const Entry &) const = default;
    };

    void process(const engine::Value &data) override; // anything but a map is ignored
    // Replaces all entries and their cells.
    void fillWith(engine::ValueMap data);

    // Below 0 when `x` comes first: the priority -1 leads, then the others from the highest down.
    static int sorter(const Entry &x, const Entry &y);
    static int getPriorityY(const Entry &entry);

    engine::Event<> onNoShopItemsAvailable;

protected:
    // Shows the new entries of `_display`. The earlier cells are gone.
    virtual void fill() {}
    // The entry's cell, as the last child of this object; null when it finds that it has nothing to show. The path goes
    // before every other template of an offer, if overrides are allowed.
    Cell create(const Entry &entry, const std::string &templatePath = {});
    Cell cellOf(const Entry &entry) const; // null before it was created
    // The first usable entry from that place on, in steps of 1 or -1 and round the ends.
    std::optional<int> usableFrom(int index, int step) const;
    int inRange(int index) const; // beyond the end is the first place, before the beginning the last

    std::map<Entry, Cell> _objects;
    std::vector<std::shared_ptr<ShopItem>> _shopItems;
    engine::ValueMap _data;
    std::vector<Entry> _display; // in their order

private:
    Cell createOffer(ShopItem &offer, const std::string &templatePath);

    engine::Ref<engine::Template> _defaultTemplate;
    bool _allowTemplateOverrides = false;
    std::string _templatePath;
    std::vector<DisplayItem> _displayItems;
};
