#pragma once

#include "postgame/sequence/PostGameChoice.h"

namespace engine {
class ParticleSystem;
class Text;
} // namespace engine

// The plain end of a game: an iron brands the level's number into a board, as complete or almost. The setting
// `SettingId::LevelDialogEndsGame` puts it in the place of `ModalPostGameNext`.
class ModalPostGameLevel : public PostGameChoice {
    REGISTERED;

public:
    static engine::Ref<ModalPostGameLevel> Make(bool won, Action playAgain, Action lobby, ServerRequest::Ref req);

    void processInput() override;
    void processReturnInput() override;

private:
    void make();
    void branding();
    void strike();
    bool takesChoice() const;

    Object _iron;
    Object _almost;
    Object _complete;
    Object _board;
    Object _animationsParent;
    Object _bigBurst;
    Object _smallBurst;
    engine::Ref<engine::ParticleSystem> _smoke;
    engine::Ref<engine::CanvasGroup> _buttons;       // answer once the iron is back
    engine::Ref<engine::CanvasGroup> _buttonDisplay; // unseen by a beginner
    engine::Ref<engine::Text> _levelLabel;
    engine::Ref<engine::Text> _nextLevelLabel;
    glm::vec2 _ironPosition{0}; // at rest
    glm::vec2 _ironUpPosition{540, 150};
    glm::vec2 _ironBoardPosition{40, 450};
};
