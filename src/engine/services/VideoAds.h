#pragma once

#include "engine/base/Event.h"
#include "engine/services/Service.h"

#include <string>

namespace engine {

// The network that shows video advertisements. A unit is one place for them, by the network's own id.
class VideoAds {
public:
    // How a view of the stand-in ends. A silent network tells nothing at all, not even that it has started.
    enum class Ending { Rewarded, Hidden, Failed, Silent };

    virtual ~VideoAds() = default;

    virtual void start(const std::string &, Owner owner, std::function<void()> ready) {
        if (ending != Ending::Silent)
            answerLater(std::move(owner), std::move(ready));
    }
    virtual bool isReady(const std::string &unit) const { return unit == loaded; }
    // Ends with `onLoaded` or `onLoadFailed`.
    virtual void load(const std::string &unit) {
        after(0, nobody, [this, unit] {
            if (ending == Ending::Silent)
                return;
            if (!loads)
                return onLoadFailed.raise(unit, 204);
            loaded = unit;
            onLoaded.raise(unit);
        });
    }
    // Ends with `onDisplayFailed`, or with `onHidden`; a view that was watched has `onRewarded` before that.
    virtual void show(const std::string &unit, const std::string &) {
        loaded.clear();
        after(0, nobody, [this, unit] {
            if (ending == Ending::Silent)
                return;
            if (ending == Ending::Failed)
                return onDisplayFailed.raise(unit, -1);
            onDisplayed.raise(unit);
            after(secondsOfView, nobody, [this, unit] {
                if (ending == Ending::Rewarded)
                    onRewarded.raise(unit);
                if (ending != Ending::Silent)
                    onHidden.raise(unit);
            });
        });
    }
    virtual void allowTargeting(bool allowed) { targeting = allowed; }
    virtual void showDebugger() {}

    Event<std::string> onLoaded;
    Event<std::string, int> onLoadFailed;
    Event<std::string> onDisplayed;
    Event<std::string, int> onDisplayFailed;
    Event<std::string> onHidden;
    Event<std::string> onRewarded;

    // The stand-in's answers.
    bool loads = true;
    Ending ending = Ending::Rewarded;
    float secondsOfView = 1;
    std::string loaded;
    bool targeting = false;
};

} // namespace engine
