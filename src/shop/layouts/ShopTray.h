#pragma once

#include "shop/layouts/ShopDisplay.h"

// Shows all usable entries as its children; a layout group stands beside it. The plan's "_overrides" give
// single places another template, or move their cell:
//
//     {"_overrides": [{"_override_index": 0, "_prefab": "chicklet/chickletShopItem", "_index": 2}]}
class ShopTray : public ShopDisplay {
    REGISTERED;

public:
    // Builds all cells anew in the next frame, once however often it is asked.
    void refreshTray();

protected:
    void fill() override;
    // Whether an available offer at that place of `_display` gets a cell.
    virtual bool checkAvailable(const ShopItem & /*offer*/, int /*position*/) const { return true; }

private:
    struct Override {
        int overrideIndex = -1; // among the cells
        int index = -1;         // where that cell moves; -1 leaves it
        std::string templateString;
    };

    void readOverrides();
    Override overrideAt(std::size_t place) const;

    bool _autoRefreshTray = false; // whenever an offer comes or goes
    int _maxItems = -1;            // no limit
    std::vector<Override> _overrides;
    bool _resetting = false;
};
