#pragma once

#include "ui/modals/MonoModal.h"

class MonoTray;
class PolishingTransition;
class ServerRequest;
namespace engine {
class Text;
}

// The signs that slide in before the deal: the level's number or the points to the next tier, the streak to reach, and
// the friends who have won this level. It leaves by itself after a moment; the streak's sign can be read until the
// round is announced.
class ModalPreGameInfo : public MonoModal {
    REGISTERED;

public:
    // From the answer to `GameBefore`. The callback runs when it closes.
    static engine::Ref<ModalPreGameInfo> Make(const ServerRequest &answer, std::function<void()> callback);
    static engine::Ref<ModalPreGameInfo> Make(); // empty, and it stays

    void animateOut();
    void close() override;

private:
    void fill(const engine::Value &answer);
    void chooseVariant(const engine::Value &levelId);
    void showFriends(const engine::ValueList &ids);
    void showMinStreak(engine::ValueMap &shown);
    void showNextTier(const engine::Value &answer, engine::ValueMap &shown);
    void playThrows();
    static void leaveStreakSign(const engine::Ref<PolishingTransition> &sign, const Object &number);

    std::function<void()> _callback;
    Object _minStreakObject;
    engine::Ref<PolishingTransition> _streakSign;
    Object _minStreakTextObject;
    engine::Ref<MonoTray> _completedTray;
    std::vector<engine::Ref<engine::Text>> _pointsLabels;
    Object _friendsAreaObject;
    Object _pointsInfo;
    Object _levelInfo;
    engine::Ref<engine::Text> _levelLabel;
    int _slideObjects = 1;
};
