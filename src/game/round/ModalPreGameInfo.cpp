/*
 * Fills the signs shown before the deal from the server's answer and times their departure. Make
 * starts the clock and then calls fill, which picks the variant, shows friends, streak and tier,
 * and sends the collected texts to the dialog in one go. When the time is up, animateOut plays the
 * exit and ends in close, which runs the callback that lets the game go on. The streak's sign is
 * split off on the way out, since it stays readable longer than the rest.
 */
#include "game/round/ModalPreGameInfo.h"

#include "contract/TierId.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/player/Friendship.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/AnimationLength.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Sequence.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "game/round/PlayState.h"
#include "server/requests/ServerRequest.h"
#include "ui/animation/ABAnimation.h"
#include "ui/animation/PolishingTransition.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr const char *templatePath = "modal/modalPreGameInfo";
constexpr float middleOfTable = 70;

} // namespace

REGISTER(ModalPreGameInfo, MonoModal) {
    field("_minStreakObject", &ModalPreGameInfo::_minStreakObject).required();
    field("_streakSign", &ModalPreGameInfo::_streakSign).required();
    field("_minStreakTextObject", &ModalPreGameInfo::_minStreakTextObject).required();
    field("_completedTray", &ModalPreGameInfo::_completedTray).required();
    field("_pointsLabels", &ModalPreGameInfo::_pointsLabels);
    field("_friendsAreaObject", &ModalPreGameInfo::_friendsAreaObject).required();
    field("_pointsInfo", &ModalPreGameInfo::_pointsInfo).required();
    field("_levelInfo", &ModalPreGameInfo::_levelInfo).required();
    field("_levelLabel", &ModalPreGameInfo::_levelLabel).required();
}

Ref<ModalPreGameInfo> ModalPreGameInfo::Make() {
    return open<ModalPreGameInfo>(templatePath);
}

Ref<ModalPreGameInfo> ModalPreGameInfo::Make(const ServerRequest &answer, std::function<void()> callback) {
    const Ref<ModalPreGameInfo> modal = Make();
    modal->_callback = std::move(callback);
    // First, so that the game begins whatever is wrong with the answer.
    after(Helpers::animationLength("pre_game_info_display_time"), modal.handle(), [modal] { modal->animateOut(); });
    modal->fill(answer.parsed());
    return modal;
}

void ModalPreGameInfo::fill(const Value &answer) {
    // The show methods collect their texts here, and processAndDispatch at the end hands them over
    // together.
    ValueMap shown;
    chooseVariant(answer["level_type"]);
    showFriends(answer["friendsCompleted"].list());
    showMinStreak(shown);
    showNextTier(answer, shown);
    playThrows();
    // The number of the level is the count of games won plus one: after 12 wins it reads 13.
    _levelLabel->setText(std::to_string(Helpers::GamesWon() + 1));
    processAndDispatch(shown);
}

void ModalPreGameInfo::chooseVariant(const Value &levelId) {
    const int variant = Helpers::settingInt(SettingId::LevelInPreGameDialog);
    // Any other setting leaves both signs as the template has them.
    if (variant != 0 && variant != 1)
        return;
    _levelInfo->setActive(variant == 1);
    _pointsInfo->setActive(variant == 0);
    // With the level's number on show, an ordinary level hides the friends, while a tutorial level
    // keeps them. showFriends can hide the area too but does not switch it on again, so this
    // choice holds.
    if (const auto level = TypeSelect::Select("levels", levelId);
        variant == 1 && level && level->getString("tutorial").empty())
        _friendsAreaObject->setActive(false);
}

void ModalPreGameInfo::showFriends(const ValueList &ids) {
    _slideObjects += !ids.empty();
    bool anybody = false;
    for (const Value &id : ids) {
        const std::string userId = convert::toText(id);
        // Blocked players are left out. If nobody remains after that, the area is hidden as it is
        // for an empty list.
        if (Helpers::FriendshipWith(userId) == Friendship::Blocked)
            continue;
        const auto user = MarrowenAuthorityServer::Singleton().get<User>(userId);
        _completedTray->addDefaultChicklet(
            ValueMap{{"objectid", id}, {"score", user->level()}, {"name", user->name()}});
        anybody = true;
    }
    if (!anybody)
        _friendsAreaObject->setActive(false);
}

void ModalPreGameInfo::showMinStreak(ValueMap &shown) {
    // PlayState answers -1 before its level is read and 0 for a level without a goal; both hide
    // the sign. The dialog must therefore be made after readLevel.
    const int minStreak = Game::Context<PlayState>()->minStreak();
    _minStreakObject->setActive(minStreak > 0);
    if (minStreak <= 0)
        return;
    ++_slideObjects;
    shown.set("minStreakText", minStreak);
}

void ModalPreGameInfo::showNextTier(const Value &answer, ValueMap &shown) {
    // Without a next tier the player is in first place, and the leader's row supplies the icon in
    // place of the next one.
    const bool leads = answer["nextId"].integer() == TierId::None;
    const auto tier = TypeSelect::Select("tiered_rewards", leads ? Value(TierId::Leader) : answer["nextId"]);
    if (!tier)
        return;
    shown.set("nextTierIcon", tier->getString("sprite"));
    if (leads) {
        shown.set("nextTierText", LocalizationLoader::GetLocalized("Source.IN_FIRST"));
        shown.set("pointsText", "");
        // The fixed labels around the points are emptied too, or they would stand there without a
        // number.
        for (const Ref<Text> &label : _pointsLabels)
            label->setText("");
        return;
    }
    const std::string points = Helpers::Grouped(answer["pointsToNext"].number());
    shown.set("pointsText", LocalizationLoader::GetLocalized("Source.POINTS", {points}));
    shown.set("nextTierText", tier->getString("name"));
}

void ModalPreGameInfo::playThrows() {
    // One sound for each sign that slides, 0.15 seconds apart. The count starts at 1 for the level
    // or points sign; with friends and a streak goal it is 3, so the sounds come at 0, 0.15 and
    // 0.3 seconds.
    for (int i = 0; i < _slideObjects; ++i)
        after(float(i) * 0.15f, this, [] { SoundPlayer::PlaySound("PostGame/throw"); });
}

void ModalPreGameInfo::animateOut() {
    if (_minStreakObject->isActive()) {
        // The sign gets a layer of its own so that it can stay in view while the rest of the
        // dialog leaves.
        TransformExtensions::SetCanvasLayer(_streakSign->object(), CanvasManager::Layer::Modal, true);
        moveAnchoredY(_streakSign, middleOfTable, 0.25f).delay(0.2f); // when the sign there has left
        // The delay belongs to the sign and captures no this, because the dialog may be closed
        // before the reading time is over. leaveStreakSign is static for the same reason.
        after(Helpers::animationLength("streak_goal_reading_time"), _streakSign.handle(),
              [sign = _streakSign, number = _minStreakTextObject] { leaveStreakSign(sign, number); });
    }
    // The exit ends in close, and with it comes the callback. The sounds play again for the way
    // out.
    object().componentBelow<PolishingTransition>()->playExit([this] { close(); });
    playThrows();
}

// The number leaves its sign, which would carry it off, and flies to the counter.
void ModalPreGameInfo::leaveStreakSign(const Ref<PolishingTransition> &sign, const Object &number) {
    ModalStack::LiftOverGame(*number);
    // The number flies to the object named barMinStreakText and is destroyed on arrival. Sign and
    // number end separately, each when its own animation is done.
    ABAnimation::Anim_LiftMovePlace(Sequence::make(), number, "barMinStreakText",
                                    Helpers::animationLength("pre_game_info_close_time"))
        .onComplete(number.handle(), [number] { number->destroy(); });
    sign->playExit([sign] { sign->object().destroy(); });
}

void ModalPreGameInfo::close() {
    // Exchanging the callback for null makes it run once, even if close is called again. It runs
    // before the dialog itself closes.
    if (const auto callback = std::exchange(_callback, nullptr))
        guarded(callback);
    MonoModal::close();
}
