#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/draw/Image.h"

class StackableModal;

// The bar over the main screen's stack. Each of its buttons opens one screen, and is switched off while that is open;
// the back button slides in while a screen lies over the lobby. A template may leave buttons out.
class SharedTopBar : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedTopBar> Make();
    engine::Ref<SharedTopBar> make();

    // Switch the whole bar and the back key off, and on again; they nest. `lockFor` in InputLock.h can't forget the
    // second.
    void lockUI();
    void unlockUI();
    bool isLocked() const { return _locks > 0; }

    // For the store's pages, whoever opens them: the bar's button would lay another one over it.
    static void StoreOpened(StackableModal &store);

    void tapBack();
    void tapHamburger();
    void tapShop();
    void tapFacebookGifts();
    void tapMessages();
    void tapMissions();
    void tapAvatar();
    void tapPowerUpInfo();
    void tapPuzzle();
    void tapTournament();
    void onStackSizeChanged(int size);

    engine::Event<> onBackPressed;

    void started() override;

private:
    struct StateTop;
    struct StateStack;

    engine::Ref<StackableModal> open(const Object &button, std::string_view className,
                                     const std::vector<engine::Value> &arguments = {});
    void slideBackButton(float width);

    Object _buttonShop;
    Object _buttonMessages;
    Object _buttonMissions;
    Object _buttonFacebookGifts;
    Object _buttonHamburger;
    Object _buttonPowerUpInfo;
    Object _buttonAvatar;
    Object _buttonTournament;
    Object _buttonPuzzle;
    engine::Ref<engine::Material> _grayscaleMat;
    engine::Ref<engine::Image> _saleBurst; // grey while the shop is open
    Object _buttonBack;                    // with a layout element
    int _locks = 0;
};
