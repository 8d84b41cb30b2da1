// The power-up bar and the quick-draw targets of `SharedPowerupUI`.
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "engine/value/Random.h"
#include "game/powerups/Powerup.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/stampede/ChickletQuickDrawTarget.h"
#include "game/stampede/SharedQuickDrawPopup.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/lists/MonoTray.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

void SharedPowerupUI::makeBar() {
    _powerupProgess->setFillAmount(0);
    _quickDrawProgress->setFillAmount(0);
    _noInventoryArea->setActive(false);
    _powerupButton->setInteractable(false);
    showCardBack();
    listen(Game::Me()->getRowSet("users")->onUpdate, [this](const auto &) { showCardBack(); });
    _extraCardCountText->setText("+" + std::to_string(Helpers::settingInt("extra_cards_powerup_payout")));
    for (int left = Helpers::settingInt("quickdraw_unlock_count"); left > 0; --left)
        addTarget();
}

void SharedPowerupUI::showCardBack() {
    if (const auto back = Game::Me()->cardBack())
        _extraCardImage->setSprite(back->getSprite("sprite"));
}

void SharedPowerupUI::updatePowerupProgress(float progress) {
    if (progress != 0 && progress != 1)
        Sequence::make()
            .append(fade(_powerupUnselected, 1, 0.2f))
            .wait(0.25f)
            .append(fade(_powerupUnselected, 0, 0.2f));
    fill(_powerupProgess, progress, 0.5f);
}

// --- The icon ---

void SharedPowerupUI::powerupCycleAnimation(const std::shared_ptr<Powerup> &final, Callback cycleCallback) {
    if (!_powerupsUnlocked)
        return;
    if (final == _shownPowerup)
        return setUpActivePowerup();
    _shownPowerup = final;
    _powerupIconArea->setActive(true);

    // Like a wheel that slows down.
    _cycle.kill();
    _cycle = Sequence::make();
    for (float delay = 0, step = 0.05f; delay < 1.5f; delay += step, step *= 1.2f)
        _cycle.wait(step).call(this, [this] { showNextImage(); });
    _cycle.onComplete(this, [this, cycleCallback] {
        setUpActivePowerup();
        _powerupButton->setInteractable(true);
        cycleCallback();
    });
}

void SharedPowerupUI::showNextImage() {
    if (!_powerupsUnlocked)
        return;
    SoundPlayer::PlaySound("Generic/tick");
    auto others = PowerupCatalogue::barRows();
    std::erase_if(others, [this](const auto &row) { return row->id() == _imageId; });
    setPowerUpImage(others.empty() ? _imageId : Random::global().pick(others)->id());
}

void SharedPowerupUI::setPowerUpImage(int id) {
    _imageId = id;
    const bool showsCards = id == PowerupId::HandfulOfCards;
    _extraCardArea->setActive(showsCards);
    _powerupIcon->object().setActive(!showsCards);
    if (!showsCards)
        _powerupIcon->setSprite(TypeSelect::Select("power_ups", id)->getSprite("sprite"));
    object().component<TieInDispatcher>()->dispatch({});
}

void SharedPowerupUI::setUpActivePowerup() {
    if (!_shownPowerup)
        return;
    SoundPlayer::PlaySound("Generic/tick", 2);
    setPowerUpImage(_shownPowerup->id());
    const bool available = _shownPowerup->powerupAvailable();
    _noInventoryArea->setActive(!available);
    if (!available)
        return;
    fade(_powerupBurstIcon, 1, 0.5f);
    motion::kill(_powerupIconArea);
    scale(_powerupIconArea, 1.75f, 0.75f).ease(Ease::OutElastic).onComplete(this, [this] { disablePowerupIcon(); });
    _powerupButton->setInteractable(true);
}

void SharedPowerupUI::disablePowerupIcon() {
    scale(_powerupIconArea, 1.5f, 1).ease(Ease::InOutQuad).loops(-1, LoopKind::BackAndForth);
}

void SharedPowerupUI::clearPowerupIcon() {
    _shownPowerup = nullptr;
    _cycle.kill();
    _powerupIcon->object().setActive(false);
    _extraCardArea->setActive(false);
    _noInventoryArea->setActive(false);
    fade(_powerupBurstIcon, 0, 0.5f);
    motion::kill(_powerupIconArea);
    scale(_powerupIconArea, 1, 0.2f);
    _powerupButton->setInteractable(false);
}

// --- Quick draw ---

void SharedPowerupUI::setQuickDrawProgress(float end, float duration, float start, Callback callback) {
    motion::kill(_quickDrawProgress);
    if (start != -1)
        _quickDrawProgress->setFillAmount(start);
    Tween countdown = fill(_quickDrawProgress, end, duration).ease(Ease::Linear);
    if (callback)
        countdown.onComplete(this, std::move(callback));
    if (_paused)
        countdown.pause();
}

void SharedPowerupUI::pauseQuickDraw(bool pause) {
    _paused = pause;
    pause ? motion::pause(_quickDrawProgress) : motion::resume(_quickDrawProgress);
}

void SharedPowerupUI::createQuickDrawPopup(bool unlocked, int points) {
    const Target target = getNextTargetChicklet();
    const bool announcesBonus = unlocked && !std::exchange(_unlockMessageShown, true);
    const std::string text = LocalizationLoader::GetLocalized(
        announcesBonus ? "Source.BONUS_ACTIVATED" : "Source.QUICK_DRAW", {Helpers::Grouped(points)});
    const auto light = [target] {
        if (target)
            target->toState<ChickletQuickDrawTarget::StateActive>();
    };
    SharedQuickDrawPopup::Make(target->targetHolder(), text, announcesBonus ? 1 : 0.5f, light, announcesBonus);
}

SharedPowerupUI::Target SharedPowerupUI::getNextTargetChicklet() {
    for (const Target &target : _targetChicklets)
        if (target->isIn<ChickletQuickDrawTarget::StateIdle>())
            return target;
    return addTarget();
}

SharedPowerupUI::Target SharedPowerupUI::addTarget() {
    const Object cell = _quickDrawTray->addDefaultChicklet(TieInDataSource(ValueMap{{"idle", true}}));
    return _targetChicklets.emplace_back(cell->component<ChickletQuickDrawTarget>());
}

// Empty targets have nothing to drop, and nobody waits for them.
void SharedPowerupUI::animateQuickDrawLoss(Callback callback) {
    const auto isHit = [](const Target &target) { return target->isIn<ChickletQuickDrawTarget::StateActive>(); };
    if (std::ranges::none_of(_targetChicklets, isHit))
        return callback ? callback() : void();
    for (std::size_t i = 0; i < _targetChicklets.size(); ++i)
        _targetChicklets[i]->animateLoss(0.3f + 0.3f * float(i), i + 1 == _targetChicklets.size() ? callback : nullptr);
}

void SharedPowerupUI::hideQuickDrawTargets() {
    for (const Target &target : _targetChicklets)
        target->object().setActive(false);
}
