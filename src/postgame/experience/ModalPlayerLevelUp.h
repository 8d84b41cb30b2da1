#pragma once

#include "ui/modals/MonoModal.h"

class MLDisplay;
class ServerRequest;
namespace engine {
class Image;
class Text;
} // namespace engine

// Asks the server for the player's next level and celebrates it: experience flies into the player's picture, the number
// turns, and the card back, the points a card and the payout of that level appear one after another.
// All that waits for the server's yes. A refusal is told in a message, and the dialog closes with it.
class ModalPlayerLevelUp : public MonoModal {
    REGISTERED;

public:
    // Whether the collected experience has earned a level that the player doesn't have yet.
    static bool IsDue();
    static engine::Ref<ModalPlayerLevelUp> Make();

    void tapContinue();

private:
    void begin();
    void askServer();
    void showRefusal(const ServerRequest &request);
    void showPlayer();
    void celebrateWhenReady();
    void burstExperience();
    void turnNumber();
    void showCardBack();
    void showRewards();

    engine::Ref<MLDisplay> _payout;
    engine::Ref<engine::Text> _xpBonus;
    engine::Ref<engine::Image> _avatar;
    engine::Ref<engine::Image> _cardBackImage;
    engine::Ref<engine::Image> _burst;
    engine::Ref<engine::Text> _levelValueText;
    engine::Ref<engine::CanvasGroup> _bottomArea;
    engine::Ref<engine::CanvasGroup> _cardBackArea;
    engine::Ref<engine::CanvasGroup> _personalArea;
    Object _container;
    Object _pointsPerCardArea;

    int _nextLevel = 0;
    int _awaited = 2;                   // the server's yes, and the player's picture fading in
    std::shared_ptr<TypeRow> _level;    // the next one's row
    std::shared_ptr<TypeRow> _cardBack; // null when it brings none
};
