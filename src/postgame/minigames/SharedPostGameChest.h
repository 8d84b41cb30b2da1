#pragma once

#include "engine/object/SceneObject.h"

class MLDisplay;
namespace engine {
class AnimationController;
class Image;
class Sprite;
class Template;
} // namespace engine

// Opens the chest that was found in a game, after the server has said what is in it. The small one in the top bar is
// thrown up, comes down large, and gives a pocket card or spills the coins of the setting "chest_alt_payout". It only
// shows what the server has paid.
class SharedPostGameChest : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;

    // `pocket` is the rank of the pocket card, or 0 for the coins. The callback runs once, when the chest has left.
    static engine::Ref<SharedPostGameChest> Make(int pocket, Callback callback);

    void started() override;

private:
    using Object = engine::Ref<engine::SceneObject>;

    void throwBag();
    void fall();
    void open();
    void givePocketCard();
    void showCoins();
    void spillCoins();
    void launchCoin(const engine::Ref<engine::Sprite> &icon);
    void closeChest();
    void leave();
    void done();

    engine::Ref<MLDisplay> _mlDisplay;
    engine::Ref<engine::Sprite> _flyingBagSprite;
    Object _cornerBag;                 // taken from the top bar, if that shows one
    engine::Ref<engine::Image> _strap; // what it hung on there
    Object _chestArea;
    Object _chestFallObj;
    Object _chestOpenTransform;
    engine::Ref<engine::AnimationController> _chestOpenAnimator; // "open", "close", "leave"
    Object _chestFrontObj;
    Object _pocketCardHolder;
    engine::Ref<engine::Image> _rightDust;
    engine::Ref<engine::Image> _leftDust;
    engine::Ref<engine::Template> _animateCoin;

    Callback _callback;
    int _pocket = 0;
    int _coinsToLand = 0;
};
