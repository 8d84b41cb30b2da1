#pragma once

#include "engine/motion/Tween.h"

#include <optional>
#include <unordered_map>

namespace engine {
class ScrollView;
}
class MonoTray;

// Pops or slides the pieces of a screen in and out, one after another or all at once. By default the children of its
// object pop in when it starts; a dialog plays the exit before it closes:
//
//     <PolishingTransition enterTransition="SlideIn" exitTransition="SlideOut" exitVariant="All At Once"/>
//
//     object().componentBelow<PolishingTransition>()->playExit([this] { close(); });
//
// Pieces pop to a scale of 1, buttons to their own: put any other scaled piece into a plain object.
//
// A new play takes the pieces over from the one before. Each callback comes at the time of its own play, also when
// pieces have gone meanwhile, and is dropped with the transition.
class PolishingTransition : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    using Targets = std::vector<engine::Ref<engine::SceneObject>>;
    // Chicklets: the content of each cell of the list below, whenever cells are added.
    enum class TargettingScenario { Self, Children, TargetList, Chicklets };
    enum class EnterAnimations { PopIn, SlideIn };
    enum class ExitAnimations { PopOut, SlideOut };

    // Nothing below scrolls between an exit and the next enter.
    void playEnter(Callback callback = {}, float delay = 0);
    void playExit(Callback callback = {}, float delay = 0);
    // "PopIn", "PopOut", "SlideIn" or "SlideOut"; the variant is "Default" or "All At Once".
    void playByName(std::string_view name, Callback callback, float delay, std::string_view variant);

    void created() override;
    void started() override;

private:
    class Animation;
    class PopIn;
    class PopOut;
    class SlideIn;
    class SlideOut;

    std::unique_ptr<Animation> makeAnimation(std::string_view name);
    Targets renderTargetList() const;
    void cellAdded(engine::SceneObject &cell);
    void enter() { playEnter(); }
    void exit() { playExit(); }

    TargettingScenario targettingScenario = TargettingScenario::Children;
    Targets targets; // of TargetList
    EnterAnimations enterTransition = EnterAnimations::PopIn;
    std::string enterVariant;
    bool autoPlay = true;
    float autoPlayDelay = 0;
    ExitAnimations exitTransition = ExitAnimations::PopOut;
    std::string exitVariant;

    // What an enter has to put right on a piece that is away or on its way.
    struct Away {
        engine::Tween tween;
        std::optional<float> restingX; // it has slid
        bool shrunk = false;
    };

    engine::Ref<MonoTray> _tray;
    bool _trayPending = false;
    Targets _hidden;                                           // of the cells that wait for that enter
    std::vector<engine::Ref<engine::ScrollView>> _scrollViews; // that exits have disabled
    std::unordered_map<engine::Ref<engine::SceneObject>, Away> _away;
};
