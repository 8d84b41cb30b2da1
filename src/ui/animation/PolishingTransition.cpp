/*
 * Moves pieces in and out by staggered tweens. Every play goes through playByName(), which
 * collects the pieces, makes the animation for the name and lets it build one sequence; the
 * animation object is then dropped, while the tweens run on. What must outlast a play is kept for
 * each piece in `_away`: exits note there what they change, and enters use it to put the piece
 * back, then remove the entry on arrival. Cells of a list start their own enter, one frame after
 * they are added.
 */
#include "ui/animation/PolishingTransition.h"

#include "engine/draw/Canvas.h"
#include "engine/layout/Layout.h"
#include "engine/motion/Sequence.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/ScrollView.h"
#include "ui/animation/AnimButton.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(PolishingTransition, Component) {
    field("targettingScenario", &PolishingTransition::targettingScenario);
    field("targets", &PolishingTransition::targets);
    field("enterTransition", &PolishingTransition::enterTransition);
    field("enterVariant", &PolishingTransition::enterVariant);
    field("autoPlay", &PolishingTransition::autoPlay);
    field("autoPlayDelay", &PolishingTransition::autoPlayDelay);
    field("exitTransition", &PolishingTransition::exitTransition);
    field("exitVariant", &PolishingTransition::exitVariant);
    // A member pointer does not carry default arguments, so the wrappers without parameters are
    // registered under these names.
    method("playEnter", &PolishingTransition::enter);
    method("playExit", &PolishingTransition::exit);
}

static constexpr float pieceSeconds = 0.25f;
static constexpr float staggerSeconds = 0.15f;

// Where slides begin and end; further out on screens that are wider than the reference screen.
static float offScreen(const SceneObject &target) {
    const auto canvas = target.outermostComponent<Canvas>();
    // A canvas 2560 wide gives 2000 + 640 = 2640. A narrower one, or none, gives 2000.
    return 2000 + (canvas ? std::max(canvas->size().x - 1920, 0.0f) : 0);
}

// --- The four animations ---

// One play. A kind says how one piece moves; this class has them move in turn.
class PolishingTransition::Animation {
public:
    static constexpr std::string_view AllAtOnce = "All At Once";

    explicit Animation(PolishingTransition &transition) : _transition(transition) {}
    virtual ~Animation() = default;

    void play(const Targets &targets, float addedDelay, Callback callback, std::string_view variant) {
        // Any other variant, an empty one included, lets the pieces follow each other.
        const float stagger = variant == AllAtOnce ? 0 : staggerSeconds;
        Sequence sequence = Sequence::make();
        for (std::size_t i = 0; i < targets.size(); ++i) {
            Away &away = _transition._away[targets[i]];
            // The old tween has to go first, or both would pull at the same piece. `away` still
            // holds what that play had noted, for playInternal() to use.
            away.tween.kill();
            away.tween = playInternal(*targets[i], away);
            sequence.insert(addedDelay + float(i) * stagger, away.tween);
        }
        // Hangs on the whole sequence and not on a piece, and belongs to the transition.
        if (callback)
            sequence.onComplete(&_transition, std::move(callback));
    }

protected:
    virtual Tween playInternal(SceneObject &target, Away &away) = 0;

    // Settles the layout before it reads the place. Only the first slide notes it: a piece that
    // rests at 100 and is caught at -700 by a second exit keeps 100, where the next enter has to
    // bring it.
    static float restingX(const SceneObject &target, Away &away) {
        Layout::settle(target);
        if (!away.restingX)
            away.restingX = target.transform().anchoredPosition().x;
        return *away.restingX;
    }

    // For the enters, whichever kind of exit came before.
    static void putBack(SceneObject &target, Away &away) {
        // Only x is restored, as slides leave y alone. The scale is touched only if a pop has
        // changed it. Clearing the entry at the end makes the enter that follows note its own
        // changes afresh.
        Transform &transform = target.transform();
        if (away.restingX)
            transform.setAnchoredPosition({*away.restingX, transform.anchoredPosition().y});
        if (away.shrunk)
            transform.setLocalScale(AnimButton::RestingScale(target));
        away = {};
    }

    // A piece that has arrived may be moved by others from then on.
    Tween arriving(SceneObject &target, Tween tween) const {
        PolishingTransition *const transition = &_transition;
        // Without its entry, the next slide reads the resting place anew. Exits do not come
        // through here, because an enter still needs what they have noted.
        return tween.onComplete(transition, [transition, piece = Ref(&target)] { transition->_away.erase(piece); });
    }

    // For what has no rectangle to slide: its turn passes all the same.
    static Tween stay(SceneObject &target) { return moveWorldZ(target, 0, pieceSeconds).relative(); }

private:
    PolishingTransition &_transition;
};

class PolishingTransition::PopIn : public Animation {
    using Animation::Animation;

    Tween playInternal(SceneObject &target, Away &away) override {
        putBack(target, away);
        // Noted before the piece has grown, so that an enter that breaks in knows to restore the
        // scale.
        away.shrunk = true;
        // Done at once and not at the piece's turn, or the later pieces would be seen while they
        // wait.
        target.transform().setScale(0);
        return arriving(target, scale(target, AnimButton::RestingScale(target), pieceSeconds).ease(Ease::OutBack));
    }
};

class PolishingTransition::PopOut : public Animation {
    using Animation::Animation;

    Tween playInternal(SceneObject &target, Away &away) override {
        // Stays set after the end, until an enter puts the piece back.
        away.shrunk = true;
        // The ease swings beyond its end, where the piece would show again upside down.
        const auto stopAtNothing = [&transform = target.transform()] {
            if (transform.localScale().y < 0)
                transform.setScale(0);
        };
        return scale(target, 0, pieceSeconds).ease(Ease::OutBack).onUpdate(&target, stopAtNothing);
    }
};

class PolishingTransition::SlideIn : public Animation {
    using Animation::Animation;

    Tween playInternal(SceneObject &target, Away &away) override {
        putBack(target, away);
        if (!target.transform().isRect())
            return stay(target);
        // Called for what it notes, not for its result: the place must be known before the tween
        // moves the piece away from it.
        restingX(target, away);
        // from() turns the tween round: the piece starts off screen on the right and ends where it
        // stands now. The exit leaves on the other side, with a negative goal.
        return arriving(target, moveAnchoredX(target, offScreen(target), pieceSeconds).from().ease(Ease::OutCirc));
    }
};

class PolishingTransition::SlideOut : public Animation {
    using Animation::Animation;

    Tween playInternal(SceneObject &target, Away &away) override {
        if (!target.transform().isRect())
            return stay(target);
        restingX(target, away);
        return moveAnchoredX(target, -offScreen(target), pieceSeconds).ease(Ease::InCirc);
    }
};

std::unique_ptr<PolishingTransition::Animation> PolishingTransition::makeAnimation(std::string_view name) {
    if (name == "PopIn")
        return std::make_unique<PopIn>(*this);
    if (name == "PopOut")
        return std::make_unique<PopOut>(*this);
    if (name == "SlideIn")
        return std::make_unique<SlideIn>(*this);
    if (name == "SlideOut")
        return std::make_unique<SlideOut>(*this);
    // playByName() takes the null that follows like an empty list of pieces, so the callback still
    // comes.
    log::error("There is no transition \"" + std::string(name) + "\"");
    return nullptr;
}

// --- The component ---

void PolishingTransition::created() {
    if (targettingScenario != TargettingScenario::Chicklets)
        return;
    // Without a list below there is nothing to listen to, and renderTargetList() then finds no
    // pieces.
    _tray = object().componentBelow<MonoTray>();
    if (_tray)
        listen(_tray->OnAdd, [this](const Ref<SceneObject> &cell) { cellAdded(*cell); });
}

void PolishingTransition::started() {
    // Cells are left out because cellAdded() plays their enter.
    if (autoPlay && targettingScenario != TargettingScenario::Chicklets)
        playEnter({}, autoPlayDelay);
}

void PolishingTransition::cellAdded(SceneObject &cell) {
    // Not to be seen for the one frame before its enter. By then the cell may have left this list for a pool.
    if (const auto content = cell.child(0)) {
        content->transform().setScale(0);
        _hidden.push_back(content);
    }
    // The first cell orders the enter and the rest only hide themselves: ten cells added in one
    // frame make one play.
    if (std::exchange(_trayPending, true))
        return;
    nextFrame([self = Ref(this)] {
        if (!self)
            return;
        // Cleared before the play, so that cells added from then on order another one.
        self->_trayPending = false;
        // The play itself would not bring every scale back: SlideIn restores only what a pop has
        // shrunk, and a cell that has left the list is not among its pieces.
        for (const auto &content : std::exchange(self->_hidden, {}))
            if (content)
                content->transform().setLocalScale(AnimButton::RestingScale(*content));
        // Plays all cells that the list holds now, not just the new ones.
        self->playEnter();
    });
}

void PolishingTransition::playEnter(Callback callback, float delay) {
    // Only the views that an exit has disabled are enabled again; one that was already off stays
    // off.
    for (const auto &view : std::exchange(_scrollViews, {}))
        if (view)
            view->setEnabled(true);
    playByName(enumName(enterTransition), std::move(callback), delay, enterVariant);
}

void PolishingTransition::playExit(Callback callback, float delay) {
    for (const auto &view : object().componentsBelow<ScrollView>())
        if (view->isEnabled()) {
            // Noting only enabled views also keeps a second exit from listing the same view twice.
            view->setEnabled(false);
            _scrollViews.push_back(view);
        }
    playByName(enumName(exitTransition), std::move(callback), delay, exitVariant);
}

void PolishingTransition::playByName(std::string_view name, Callback callback, float delay, std::string_view variant) {
    // Pieces may have been destroyed since the last play; their entries would otherwise stay for
    // good.
    std::erase_if(_away, [](const auto &entry) { return !entry.first; });
    const Targets pieces = renderTargetList();
    // With no pieces or an unknown name, the callback comes after the delay alone, so a dialog
    // that waits for its exit can still close.
    if (const auto animation = pieces.empty() ? nullptr : makeAnimation(name))
        animation->play(pieces, delay, std::move(callback), variant);
    else if (callback)
        after(delay, this, std::move(callback));
}

PolishingTransition::Targets PolishingTransition::renderTargetList() const {
    Targets found;
    switch (targettingScenario) {
    case TargettingScenario::Self:
        found = {&object()};
        break;
    case TargettingScenario::Children:
        found.assign(object().rawChildren().begin(), object().rawChildren().end());
        break;
    case TargettingScenario::TargetList:
        found = targets;
        break;
    case TargettingScenario::Chicklets:
        // Cells without content are passed over, because child(0) is what moves.
        if (_tray)
            for (const SceneObject *cell : _tray->cellParent().rawChildren())
                if (cell->childCount() > 0)
                    found.push_back(cell->child(0));
        break;
    }
    // Listed pieces may be unset or gone, and play() dereferences each one.
    std::erase_if(found, [](const auto &piece) { return !piece; });
    return found;
}
