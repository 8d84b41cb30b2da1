/*
 * Drops rows of turning pieces down the screen. Make stores the settings, puts the object on its
 * layer and then has makeRows lay out the pieces, which move by their own tweens. The shower keeps
 * a reference to each piece, since they may hang under a foreign parent, and it destroys itself
 * when that parent is gone.
 */
#include "ui/effects/SharedConfetti.h"

#include "core/creation/Creation.h"
#include "core/reporting/Logging.h"
#include "core/values/Chance.h"
#include "engine/draw/Canvas.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/effects/SharedConfettiImage.h"

using namespace engine;

REGISTER(SharedConfetti, Component) {}

static constexpr float margin = 100; // above and below the screen

Ref<SharedConfetti> SharedConfetti::Make(const Ref<SceneObject> &parent, std::vector<std::string> imageSources,
                                         float delay, float speed, int imageColumns, int imageRows, int loops,
                                         float scaleFactor) {
    const auto confetti = Helpers::create<SharedConfetti>("shared/sharedConfetti");
    Helpers::Log("CoNFeTTI");
    confetti->_parent = parent ? parent : &confetti->object();
    confetti->_imageSources = std::move(imageSources);
    confetti->_delay = delay;
    confetti->_speed = speed;
    confetti->_imagesAcross = imageRows;
    // Halved since makeRows counts in pairs: 8 gives 4 pairs and 8 rows, while 7 gives 3 pairs and
    // 6 rows.
    confetti->_imagesDown = imageColumns / 2;
    confetti->_loops = loops;
    confetti->_scaleFactor = scaleFactor == -1 ? Helpers::RandomFloat(0.5f, 2) : scaleFactor;
    TransformExtensions::SetCanvasLayer(confetti->object(), CanvasManager::Layer::UI);
    // Needs the settings above and the layer, because makeRows takes the screen size from the
    // canvas above the object.
    confetti->makeRows();
    return confetti;
}

// Every second row has one piece less, and falls through the gaps of the one before.
void SharedConfetti::makeRows() {
    if (_imageSources.empty())
        return;
    const glm::vec2 screen = object().componentAbove<Canvas>()->size();
    // With 12 pieces on a width of 1100 the spacing is 100: even rows stand at 0 to 1100, odd ones
    // with 11 pieces at 50 to 1050. The max keeps a single piece from dividing by zero.
    const float spacing = screen.x / float(std::max(_imagesAcross - 1, 1));
    for (int row = 0; row < 2 * _imagesDown; ++row)
        for (int i = 0; i < _imagesAcross - row % 2; ++i)
            makePiece(spacing * (float(i) + float(row % 2) / 2), row, screen.y);
}

void SharedConfetti::makePiece(float x, int row, float height) {
    const auto jitter = [] { return float(Helpers::Random(-5, 5)); };
    const auto moment = [] { return Helpers::RandomFloat(-0.25f, 0.25f); };
    SceneObject &piece = SharedConfettiImage::Make(Random::global().pick(_imageSources))->object();
    _pieces.emplace_back(&piece);
    piece.setParent(_parent, false);
    piece.transform().setScale(_scaleFactor);
    piece.transform().setAnchoredPosition({x + jitter(), margin + jitter()});

    // On a screen 1000 high a piece goes from about 100 to -1100, out of sight at both ends. With
    // a delay of 0.5 row 3 sets off after 2 seconds, give or take a quarter.
    moveAnchoredY(piece, -margin - height, _speed)
        .ease(Ease::Linear)
        .loops(_loops)
        .delay(_delay * float(row + 1) + moment());
    // Even rows turn flat, odd ones about all three axes.
    const glm::vec3 turn = row % 2 == 0 ? glm::vec3(0, 0, 360) : glm::vec3(360);
    rotateFully(piece, turn, 2 + moment()).ease(Ease::Linear).loops(-1, LoopKind::AddUp);
}

// Without a parent given, Make used the shower's own object, so then the end has to come from
// outside.
void SharedConfetti::update() {
    if (!_parent)
        object().destroy();
}

// Pieces that went with their parent are skipped.
void SharedConfetti::destroyed() {
    for (const auto &piece : _pieces)
        if (piece)
            piece->destroy();
}
