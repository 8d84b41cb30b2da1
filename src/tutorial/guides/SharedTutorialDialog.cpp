/*
 * Runs the speech bubble as a state machine: it waits above its place, slides in, types the line,
 * waits for a tap and at last slides out and destroys itself. `play` stores the line and its
 * callback and picks the state to go on from, so later lines are typed without a new slide. Taps
 * arrive through `tapMe`, which either completes the typing or hands control back through the
 * callback. `clear` may come in any state.
 */
#include "tutorial/guides/SharedTutorialDialog.h"

#include "core/creation/Creation.h"
#include "core/states/WhileIn.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "tutorial/guides/SharedTutorialArrow.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/sound/SoundPlayer.h"
#include "ui/text/Teletype.h"

using namespace engine;

static constexpr float heightOutside = 300;
static constexpr float slideSeconds = 0.5f;

struct SharedTutorialDialog::StateWaiting : ParentState<SharedTutorialDialog> {
    void enter(const ValueMap &) override {
        _m->_tapToContinue->setAlpha(0);
        _m->_group->setAlpha(0);
        _m->_container->transform().setAnchoredPosition({0, heightOutside});
        TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost);
    }
};

struct SharedTutorialDialog::StateEntering : ParentState<SharedTutorialDialog> {
    void enter(const ValueMap &) override {
        SoundPlayer::PlaySound("Generic/window_popup_v2");
        // The fade takes half the slide, 0.25 of 0.5 seconds, so the bubble is opaque before it
        // has settled.
        fade(_m->_group, 1, slideSeconds / 2);
        moveAnchoredY(_m->_container, 0, slideSeconds).ease(Ease::OutBack).onComplete(this, [this] {
            toState<StateText>();
        });
    }
};

struct SharedTutorialDialog::StateText : ParentState<SharedTutorialDialog> {
    void enter(const ValueMap &) override {
        // The line is read only here, so a `play` during the slide simply replaces what will be
        // typed.
        _m->_text->play(_m->_line, whileIn(*this, [this] { toState<StateAfterText>(); }));
    }
};

struct SharedTutorialDialog::StateAfterText : ParentState<SharedTutorialDialog> {
    // Kept so that `confirm` can stop it; a fade still running would bring the sign back after its
    // alpha is set to 0.
    Playback _signFade;

    void enter(const ValueMap &) override { _signFade = fade(_m->_tapToContinue, 1, 0.25f); }

    // The state stays the same after this, with the bubble still showing its line but letting taps
    // through. Everything is reset before the callback, because that may call `play` for the next
    // line, which blocks taps again and stores a new callback. Clearing `_callback` afterwards
    // would lose that one, and taking it out first also keeps a second tap from calling it twice.
    void confirm() {
        _signFade.kill();
        _m->_tapToContinue->setAlpha(0);
        _m->_group->setBlocksTaps(false);
        if (const auto callback = std::exchange(_m->_callback, nullptr))
            callback();
    }
};

// Taps pass through from the first moment, though the object lives until the slide is over.
struct SharedTutorialDialog::StateExiting : ParentState<SharedTutorialDialog> {
    void enter(const ValueMap &) override {
        _m->_group->setBlocksTaps(false);
        fade(_m->_group, 0, slideSeconds / 2);
        moveAnchoredY(_m->_container, heightOutside, slideSeconds).ease(Ease::OutBack).onComplete(this, [this] {
            object().destroy();
        });
    }
};

REGISTER(SharedTutorialDialog, MonoStateMachine) {
    field("_hand1", &SharedTutorialDialog::_hand1).required();
    field("_hand2", &SharedTutorialDialog::_hand2).required();
    field("_container", &SharedTutorialDialog::_container).required();
    field("_tapToContinue", &SharedTutorialDialog::_tapToContinue).required();
    field("_group", &SharedTutorialDialog::_group).required();
    field("_text", &SharedTutorialDialog::_text).required();
    method("tapMe", &SharedTutorialDialog::tapMe);
    state<StateWaiting>("StateWaiting");
    state<StateEntering>("StateEntering");
    state<StateText>("StateText");
    state<StateAfterText>("StateAfterText");
    state<StateExiting>("StateExiting");
}

Ref<SharedTutorialDialog> SharedTutorialDialog::Make() {
    return Helpers::create<SharedTutorialDialog>("shared/sharedTutorialDialog")->make();
}

void SharedTutorialDialog::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateWaiting>();
    SharedTutorialArrow::Alternate(_hand1, _hand2);
}

// A bubble on its way out ignores new lines, and their callback isn't called. A line that comes
// before the last one was confirmed replaces it together with its callback.
void SharedTutorialDialog::play(std::string_view speaker, std::string_view text, std::function<void()> callback,
                                const ValueMap &, Tutorial *) {
    if (isIn<StateExiting>())
        return;
    object().toFront();
    // A speaker that is no number counts as 0. If the table has no such character, nothing is
    // dispatched and the bubble keeps the speaker it showed.
    if (const auto character = TypeSelect::Select("characters", int(convert::parseInteger(speaker).value_or(0))))
        object().component<TieInDispatcher>()->dispatch(TieInDataSource(character));
    _text->object().component<Text>()->setText("");
    _line = text;
    _callback = std::move(callback);
    _group->setBlocksTaps(true);
    // While it is entering nothing needs to be done, since the end of the slide starts the typing.
    // In the two text states the bubble is already in place and types at once.
    if (isIn<StateWaiting>())
        toState<StateEntering>();
    else if (!isIn<StateEntering>())
        toState<StateText>();
}

void SharedTutorialDialog::clear() {
    if (!isIn<StateExiting>())
        toState<StateExiting>();
}

// The state outlasts the tap, so the callback tells whether the line is still unconfirmed. A line
// played without a callback never waits.
bool SharedTutorialDialog::waitsForTap() const {
    return isIn<StateAfterText>() && _callback;
}

// The first tap during the typing shows the whole line and the next one confirms it. In the other
// states a tap only makes its sound.
void SharedTutorialDialog::tapMe() {
    SoundPlayer::PlaySound("Meta/buttonOn");
    if (const auto read = std::dynamic_pointer_cast<StateAfterText>(state())) {
        read->confirm();
    } else if (isIn<StateText>() && _text->isTyping()) {
        _text->endNow();
        toState<StateAfterText>();
    }
}
