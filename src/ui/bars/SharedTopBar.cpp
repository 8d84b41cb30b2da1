#include "ui/bars/SharedTopBar.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/reporting/BigData.h"
#include "data/player/User.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/ui/Control.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "ui/bars/ScreensByName.h"
#include "ui/input/ModalBlocker.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

static constexpr int settingSecondTopBar = 132;

struct SharedTopBar::StateTop : ParentState<SharedTopBar> {
    void enter(const ValueMap &) override { _m->slideBackButton(0); }
};

struct SharedTopBar::StateStack : ParentState<SharedTopBar> {
    void enter(const ValueMap &) override { _m->slideBackButton(96); }
};

REGISTER(SharedTopBar, MonoStateMachine) {
    field("_buttonShop", &SharedTopBar::_buttonShop);
    field("_buttonMessages", &SharedTopBar::_buttonMessages);
    field("_buttonMissions", &SharedTopBar::_buttonMissions);
    field("_buttonFacebookGifts", &SharedTopBar::_buttonFacebookGifts);
    field("_buttonHamburger", &SharedTopBar::_buttonHamburger);
    field("_buttonPowerUpInfo", &SharedTopBar::_buttonPowerUpInfo);
    field("_buttonAvatar", &SharedTopBar::_buttonAvatar);
    field("_buttonTournament", &SharedTopBar::_buttonTournament);
    field("_buttonPuzzle", &SharedTopBar::_buttonPuzzle);
    field("_grayscaleMat", &SharedTopBar::_grayscaleMat);
    field("_saleBurst", &SharedTopBar::_saleBurst);
    field("_buttonBack", &SharedTopBar::_buttonBack);
    method("lockUI", &SharedTopBar::lockUI);
    method("unlockUI", &SharedTopBar::unlockUI);
    method("tapBack", &SharedTopBar::tapBack);
    method("tapHamburger", &SharedTopBar::tapHamburger);
    method("tapShop", &SharedTopBar::tapShop);
    method("tapFacebookGifts", &SharedTopBar::tapFacebookGifts);
    method("tapMessages", &SharedTopBar::tapMessages);
    method("tapMissions", &SharedTopBar::tapMissions);
    method("tapAvatar", &SharedTopBar::tapAvatar);
    method("tapPowerUpInfo", &SharedTopBar::tapPowerUpInfo);
    method("tapPuzzle", &SharedTopBar::tapPuzzle);
    method("tapTournament", &SharedTopBar::tapTournament);
    state<StateTop>("StateTop");
    state<StateStack>("StateStack");
}

Ref<SharedTopBar> SharedTopBar::Make() {
    const bool second = Helpers::settingInt(settingSecondTopBar) != 0;
    return Helpers::create<SharedTopBar>(second ? "shared/sharedTopBar2" : "shared/sharedTopBar")->make();
}

Ref<SharedTopBar> SharedTopBar::make() {
    if (_buttonMissions && !Helpers::settingBool("missions_active"))
        _buttonMissions->setActive(false);
    return this;
}

void SharedTopBar::started() {
    if (_buttonFacebookGifts && Config::DistributionPlatform() == DistributionPlatform::AmazonApps)
        _buttonFacebookGifts->setActive(!Helpers::settingBool("amazon_hide_fb_gifting"));
    toState<StateTop>();
    if (const auto stack = ModalStack::Current()) {
        onStackSizeChanged(stack->stackSize());
        listen(stack->onStackSizeChanged, [this](int size) { onStackSizeChanged(size); });
    }
}

void SharedTopBar::onStackSizeChanged(int size) {
    if (size == 1 && isIn<StateStack>())
        toState<StateTop>();
    else if (size >= 2 && isIn<StateTop>())
        toState<StateStack>();
}

void SharedTopBar::slideBackButton(float width) {
    const auto room = _buttonBack->component<LayoutElement>();
    motion::kill(room);
    _buttonBack->setActive(width > 0 || room->preferredWidth() > 0);
    preferWidth(room, width, 0.5f).onComplete(this, [this, width] { _buttonBack->setActive(width > 0); });
}

void SharedTopBar::lockUI() {
    ++_locks;
    object().component<CanvasGroup>()->setInteractable(false);
}

void SharedTopBar::unlockUI() {
    if (--_locks <= 0)
        object().component<CanvasGroup>()->setInteractable(true);
}

void SharedTopBar::tapBack() {
    const auto stack = ModalStack::Current();
    if (stack && stack->stackSize() >= 2 && isIn<StateStack>() && _locks <= 0)
        onBackPressed.raise();
}

static bool isOff(const Ref<SceneObject> &button) {
    const auto control = button ? button->component<Control>() : nullptr;
    return control && !control->interactable();
}

// Until that screen closes.
static void switchOff(const Ref<SceneObject> &button, StackableModal &screen) {
    if (const auto control = button ? button->component<Control>() : nullptr) {
        control->setInteractable(false);
        screen.then(control.get(), [control] { control->setInteractable(true); });
    }
}

// Null while that screen is open already, when it declines, and once the context is leaving.
Ref<StackableModal> SharedTopBar::open(const Object &button, std::string_view className,
                                       const std::vector<Value> &arguments) {
    const auto stack = ModalStack::Current();
    const auto screen = !stack || isOff(button) ? nullptr : makeScreen(className, arguments);
    if (!screen)
        return nullptr;
    switchOff(button, *screen);
    if (ModalBlocker::IsAnyShadeUp()) // the tap was one on a toast
        stack->pushInFront(screen);
    else
        stack->push(screen, true);
    return screen;
}

void SharedTopBar::tapShop() {
    if (isOff(_buttonShop))
        return;
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "top_bar", "shop");
    Helpers::BigDataLog(BigData::Log_type::Client, "SaleOpen", "", {{"name", object().name()}});
    if (Helpers::settingInt("new_shop") == 1)
        open(_buttonShop, "ModalShopTabbed", {0});
    else
        open(_buttonShop, "ModalShop", {-1});
}

void SharedTopBar::StoreOpened(StackableModal &store) {
    const auto bar = Scene::first<SharedTopBar>();
    if (!bar || isOff(bar->_buttonShop)) // by a store further down, which closes later
        return;
    switchOff(bar->_buttonShop, store);
    if (bar->_saleBurst) {
        bar->_saleBurst->setMaterial(bar->_grayscaleMat);
        store.then(bar->_saleBurst.get(), [burst = bar->_saleBurst] { burst->setMaterial(nullptr); });
    }
}

void SharedTopBar::tapHamburger() {
    open(_buttonHamburger, "ModalSettings");
}
void SharedTopBar::tapFacebookGifts() {
    open(_buttonFacebookGifts, "ModalFacebookGifts", {false});
}
void SharedTopBar::tapMessages() {
    open(_buttonMessages, "ModalMessages");
}
void SharedTopBar::tapMissions() {
    open(_buttonMissions, "ModalMissions");
}
void SharedTopBar::tapAvatar() {
    if (const auto me = Game::Me())
        open(_buttonAvatar, "ModalPlayerCard", {me->id(), false, false});
}
void SharedTopBar::tapPowerUpInfo() {
    open(_buttonPowerUpInfo, "ModalPowerUpDetails");
}
void SharedTopBar::tapPuzzle() {
    open(_buttonPuzzle, "ModalPuzzle");
}
void SharedTopBar::tapTournament() {
    open(_buttonTournament, "ModalTournamentInfo");
}
