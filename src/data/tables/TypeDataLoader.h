#pragma once

#include "engine/base/Event.h"

#include <functional>
#include <string>

// Fills the game tables: at once from what this device kept, so that the game starts with the last known data, then
// with whatever the server has newer. Constructing one begins a load.
class TypeDataLoader {
public:
    // A process loads once; only the server's word that tables have changed forces another load. The callback runs in
    // any case, once the tables are as new as they can be.
    explicit TypeDataLoader(std::function<void()> callback, bool force = false);

    static bool Loaded(); // from the beginning of the first load
    static engine::Event<> &OnTypeDataLoaded();

    static std::string jsonFilePath();     // where this device keeps the tables
    static std::string ResourceFilePath(); // those for the very first start, if the program comes with any
};
