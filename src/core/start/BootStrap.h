#pragma once

#include "core/config/Config.h"
#include "core/start/BootStrapLayer.h"
#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <deque>

class SharedLoading;

// The start of the process: seven layers of operations, one after the other, behind the loading screen. With the last
// one under way the first context opens. Runs once, and stays for the life of the process.
class BootStrap {
public:
    using InternetRequirement = Config::Requirement;
    using AuthorityState = Config::AuthorityState;
    using BootStrapLayer = ::BootStrapLayer;
    using Operation = BootStrapLayer::Operation;
    using Operations = std::vector<Operation>;

    // `ready` opens the first context.
    static void Begin(std::function<void()> ready);
    static BootStrap &Singleton(); // from the beginning on
    static bool Complete();        // every operation has ended

    static engine::Event<> &OnBegin();         // before the first layer
    static engine::Event<> &OnLayerComplete(); // before each layer
    static engine::Event<> &OnComplete();
    static engine::Event<Operations> &OnOperationsChanged();

    int layerCount() const { return int(_layers.size()); } // that have not started yet
    const Operations &activeOperations() const { return _activeOperations; }
    void addActiveOperation(Operation operation);
    void removeActiveOperation(Operation operation);

private:
    explicit BootStrap(std::function<void()> ready) : _ready(std::move(ready)) {}

    void begin();
    void getStarted();
    void doNext();
    void afterLayerAsync();

    std::deque<std::shared_ptr<BootStrapLayer>> _layers;
    std::function<void()> _ready;
    engine::Ref<SharedLoading> _loading;
    int _threads = 0; // layers that have not ended yet
    Operations _activeOperations;
};
