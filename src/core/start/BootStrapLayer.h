#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class BootStrap;

// Operations of the start-up that run side by side. A layer ends when each of them has reported its end.
class BootStrapLayer : public std::enable_shared_from_this<BootStrapLayer> {
public:
    enum class Operation {
        ServerAuthorityAuth,
        DeviceAuthorityAuth,
        GetTypes,
        Localization,
        CloudLoad,
        GetMe,
        SubmitLeaderBoards,
        IAPInitialize,
        Notifications,
        SoundInit,
        VideoAds,
        KeyTracker,
        RunParameters,
        LogSession,
        Halt, // never ends: for those who want to look at the loading screen
        AssetBundles,
        ErrorReporting,
        TypeSettings,
        AttributionInit,
        NotifConsent,
        EventSync,
        TournamentSync,
        ReferralCheck,
        LogAdvertisingId,
        ClearCache,
        SchedulerSync,
        LoginRewardGroupsSync,
        AppServicesInit,
        OffLoadBundles,
    };

    // With `syncronous` the start-up moves on as soon as the operations have been started.
    BootStrapLayer(BootStrap &bootStrap, bool syncronous) : _bootStrap(bootStrap), _syncronous(syncronous) {}

    void addOperation(Operation operation) { _operations.push_back(operation); }
    // The first callback moves on to the next layer, the second tells that this one has ended.
    void run(std::function<void()> callback, std::function<void()> asyncronousCallback);
    // An operation has ended; none for the start of all of them.
    void endThread(std::optional<Operation> operation);

private:
    BootStrap &_bootStrap;
    std::vector<Operation> _operations;
    std::vector<Operation> _ended;
    bool _syncronous;
    std::function<void()> _callback;
    std::function<void()> _asyncronousCallback;
    int _threads = 0; // reports that are still to come
};
