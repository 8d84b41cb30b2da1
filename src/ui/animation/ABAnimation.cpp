/*
 * Builds sequences that send bursts of pieces flying, and keeps a registry of objects by name.
 * `Burst` takes each piece from a generator, hides it through `SetUpArt` until its flight begins,
 * and hands that sequence to the animation method to extend. A `Landing` at the end of each flight
 * disposes of the piece. The sprite and model variants only supply a generator. The functions that
 * begin with P are separate from this and share one map.
 */
#include "ui/animation/ABAnimation.h"

#include "core/creation/Content.h"
#include "core/creation/Creation.h"
#include "engine/base/Static.h"
#include "engine/object/Template.h"
#include "engine/object/Waiting.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace ABAnimation {

// --- Bursts ---

namespace {

// Ends one piece of a burst: when it lands, or else when its flight is thrown away.
class Landing {
public:
    Landing(const Piece &piece, OnDestroy onDestroy) : _piece(piece), _onDestroy(std::move(onDestroy)) {}
    // A copy would destroy the same piece from its own destructor. `Burst` therefore shares one
    // `Landing` between the copies of its callback.
    Landing(const Landing &) = delete;
    // Does something only if `land` never ran. The piece is then destroyed directly, without
    // `_onDestroy`.
    ~Landing() {
        if (_piece)
            _piece->destroy();
    }

    void land() {
        // Emptied first, so that the destructor leaves alone a piece that was given to
        // `_onDestroy`. From then on the handler decides what becomes of it.
        const Piece piece = std::exchange(_piece, nullptr);
        if (_onDestroy)
            _onDestroy(piece);
        else if (piece)
            piece->destroy();
    }

private:
    Piece _piece;
    OnDestroy _onDestroy;
};

} // namespace

Sequence Burst(Sequence s, const std::function<Flight> &animationMethod, const std::function<Piece()> &artGenerator,
               const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
               float toScale, const OnDestroy &onDestroy) {
    if (amount <= 0)
        return s;
    // Read once, so all pieces start from the same point. They are also all made now, not when
    // their flights begin.
    const ScreenPosition start = from.position();
    Sequence burst = Sequence::make();
    for (int i = 0; i < amount; ++i) {
        const Piece piece = artGenerator();
        // One failure ends the loop, and the pieces made so far still fly.
        if (!piece)
            break;
        Sequence flight = animationMethod(SetUpArt(piece, start), piece, to, duration);
        flight.onComplete(nobody, [landing = std::make_shared<Landing>(piece, onDestroy)] { landing->land(); });
        // With an interval of 0.1, the flights start at 0, 0.1, 0.2 and so on, and overlap when
        // `duration` is longer than that.
        burst.insert(float(i) * interval, flight);
        // A scale to the size that it has would do nothing but cover the flight's own growing and shrinking.
        if (piece->transform().localScale() != glm::vec3(toScale))
            burst.join(scale(piece, toScale, duration));
    }
    return s.join(burst);
}

Sequence Burst_Sprite(Sequence s, const std::function<Flight> &animationMethod, const Value &sprite,
                      const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
                      float toScale, const OnDestroy &onDestroy) {
    // Capturing by reference works because `Burst` calls the generator only before it returns and
    // doesn't keep it.
    const auto make = [&] { return SpriteMaker(sprite); };
    return Burst(s, animationMethod, make, from, to, amount, duration, interval, toScale, onDestroy);
}

Sequence Burst_Model(Sequence s, const std::function<Flight> &animationMethod, const std::string &modelPath,
                     const ScreenPosition &from, const ScreenPosition &to, int amount, float duration, float interval,
                     float toScale, const OnDestroy &onDestroy) {
    const auto make = [&] { return ModelMaker(modelPath); };
    return Burst(s, animationMethod, make, from, to, amount, duration, interval, toScale, onDestroy);
}

// --- Pieces ---

Sequence SetUpArt(const Piece &piece, const ScreenPosition &from) {
    piece->transform().setWorldPosition(from.position());
    piece->setActive(false);
    // The piece appears when the sequence starts. Without this, pieces that await their turn would
    // lie in a heap at the starting point.
    return Sequence::make().call(piece.get(), [piece] { piece->setActive(true); });
}

Piece SpriteMaker(const Value &sprite) {
    const Piece piece = SceneObject::make("flyingPiece");
    piece->transform().makeRect();
    const Ref<Image> image = piece->add<Image>();
    // Pieces fly above everything else and would otherwise catch taps meant for what lies below.
    image->setTakesTaps(false);
    image->setKeepAspect(true);
    image->setSprite(sprite.object().as<Sprite>());
    // Without a picture it would fly as a white square.
    const auto showPicture = [image] { image->setEnabled(image->sprite().exists()); };
    // Settles a sprite that was given directly. One given as text is settled again once its
    // content has been set.
    showPicture();
    TransformExtensions::SetCanvasLayer(*piece, CanvasManager::Layer::TopMost);
    if (sprite.isText())
        Helpers::SetContent(image, sprite, false, [image, showPicture] {
            showPicture();
            if (!image->isEnabled()) // its resolution may still be chosen
                after(0.1f, image.get(), showPicture);
        });
    return piece;
}

Piece ModelMaker(const std::string &modelPath) {
    const Piece piece = Helpers::create(modelPath);
    if (!piece)
        return nullptr;
    TransformExtensions::SetCanvasLayer(*piece, CanvasManager::Layer::TopMost);
    // Whatever size the model was created with, it starts at 1, the size that `Burst` compares
    // with `toScale`.
    piece->transform().setScale(1);
    return piece;
}

// --- The registry ---

static Static<std::map<std::string, Piece>> _PersistenceRegistry;

// Replaces an entry of the same name without destroying the object it held.
void PRegister(const std::string &name, const Piece &object) {
    (*_PersistenceRegistry)[name] = object;
}

Piece PGet(const std::string &name) {
    return PExists(name) ? _PersistenceRegistry->at(name) : nullptr;
}

// Tells only whether the name is registered; the entry may still hold null.
bool PExists(const std::string &name) {
    return _PersistenceRegistry->contains(name);
}

// Forgets the name but leaves the object alone; `PDestroy` deals with both.
void PDeregister(const std::string &name) {
    _PersistenceRegistry->erase(name);
}

void PDestroy(const std::string &name) {
    if (const Piece object = PGet(name))
        object->destroy();
    PDeregister(name);
}

// Asks `PGet` and not `PExists`, so an entry that holds null is filled anew as well.
Piece PGetOrCreate(const std::string &name, const Ref<Template> &source) {
    if (!PGet(name))
        PRegister(name, source->make());
    return PGet(name);
}

} // namespace ABAnimation
