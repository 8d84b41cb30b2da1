/*
 * Declares the component through which other code reaches the shared views and learns that their
 * entrance is over. `createSharedObjects` fills the references, the listener methods connect and
 * release the views, and the private methods answer events of the play state.
 */
#pragma once

#include "engine/object/Component.h"

#include <memory>
#include <string>

class PlayState;
class PreGameAnimations;
class SharedBackground;
class SharedDeckArea;
class SharedPlayArea;
class SharedPlayPile;
class SharedPowerupUI;
class SharedTopGameBar;

// Makes the views of a game and holds them: `Game::Context<SharedObjectManager>()->sharedDeckArea()`. All but the
// background are null until the server has named the level. It also plays their entrance before the first deal.
class SharedObjectManager : public engine::Component {
    REGISTERED;

public:
    // A reference to the field itself: who copies it keeps the background of that moment, which
    // `showScenery` may replace and destroy.
    const engine::Ref<SharedBackground> &sharedBackground() const { return _sharedBackground; }
    const engine::Ref<SharedPlayArea> &sharedPlayArea() const { return _sharedPlayArea; }
    const engine::Ref<SharedTopGameBar> &sharedTopGameBar() const { return _sharedTopGameBar; }
    const engine::Ref<SharedPowerupUI> &sharedPowerupUI() const { return _sharedPowerupUI; }
    const engine::Ref<SharedDeckArea> &sharedDeckArea() const { return _sharedDeckArea; }
    const engine::Ref<SharedPlayPile> &sharedPlayPile() const { return _sharedPlayPile; }

    void createSharedObjects();
    // Needs the views, so `createSharedObjects` comes first.
    void addPreGameListeners();
    void removePostGameListeners();

    // Raised when the entrance queue has run through.
    engine::Event<> preGameAnimationComplete;

    void started() override;

private:
    void showScenery(const std::string &path);
    void startPreGameAnimation();
    void completePreGame() { preGameAnimationComplete.raise(); }
    void startPostGameAnimations();

    engine::Ref<SharedBackground> _sharedBackground;
    engine::Ref<SharedPlayArea> _sharedPlayArea;
    engine::Ref<SharedTopGameBar> _sharedTopGameBar;
    engine::Ref<SharedPowerupUI> _sharedPowerupUI;
    engine::Ref<SharedDeckArea> _sharedDeckArea;
    engine::Ref<SharedPlayPile> _sharedPlayPile;
    engine::Ref<PlayState> _playState;
    engine::Subscription _preGameBegin;
    // Replaced by a new queue with each start of the pre-game.
    std::shared_ptr<PreGameAnimations> _entrance;
};
