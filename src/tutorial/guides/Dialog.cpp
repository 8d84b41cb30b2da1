/*
 * Plays lines one after another through a bubble that has an `ITutorialDialog`. `play` takes the
 * bubble from `retained` or makes one; then control goes from `doNext` to the bubble, back through
 * its callback to `afterText`, on to `doneCurrent` and round again, until the lines are used up
 * and the step's callback is played. The map is shared by all instances, which is how a bubble
 * passes from one step to the next by its key.
 */
#include "tutorial/guides/Dialog.h"

#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/value/Json.h"
#include "tutorial/guides/GuidingStep.h"
#include "tutorial/guides/ITutorialDialog.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

namespace Vostrand::Tutorial {

static Static<std::map<std::string, Ref<SceneObject>>> retained; // bubbles by key

REGISTER(Dialog::DialogText, Registered) {
    field("text", &DialogText::text);
    field("localizationKey", &DialogText::localizationKey);
    field("isLocalized", &DialogText::isLocalized);
    field("pendingUpdates", &DialogText::pendingUpdates);
    field("endingDelay", &DialogText::endingDelay);
    field("endingMode", &DialogText::endingMode);
    field("hasBlocker", &DialogText::hasBlocker);
    field("blocker", &DialogText::blocker);
}

REGISTER(Dialog, TutorialStep) {
    field("dialogTemplate", &Dialog::_dialogTemplate);
    field("clearingMode", &Dialog::_clearingMode);
    field("speaker", &Dialog::_speaker);
    field("data", &Dialog::_data);
    field("key", &Dialog::_key);
    field("dialogs", &Dialog::_dialogs);
}

std::string Dialog::DialogText::words() const {
    if (isLocalized)
        for (const std::string &key : {localizationKey, "Source." + localizationKey})
            if (std::string found = LocalizationLoader::GetLocalized(key); !found.empty())
                return found;
    return text;
}

// A localised line counts as missing too while it has `pendingUpdates`. With no lines the answer
// is false.
bool Dialog::missingLocalization() const {
    return std::ranges::any_of(_dialogs,
                               [](const DialogText &line) { return !line.isLocalized || line.pendingUpdates; });
}

void Dialog::check(const Complain &complain) const {
    if (_dialogTemplate && !_dialogTemplate->prototype()->component<ITutorialDialog>())
        complain("dialogTemplate", "it is no speech bubble");
    const auto steps = object().components<Dialog>(); // one may leave its bubble to the next
    if (!_dialogs.empty() &&
        std::ranges::none_of(steps, [](const auto &step) { return step->_dialogTemplate.exists(); }))
        complain("dialogTemplate", "dialogTemplate must be set");
    if (!_data.empty() && !json::decode(_data).isMap())
        complain("data", "it is no JSON object");
    for (const DialogText &line : _dialogs)
        if (line.isLocalized && !Localization::shippedText(Localization::fullKey(line.localizationKey)))
            complain("dialogs", "there is no text with the key " + line.localizationKey);
}

void Dialog::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    // The empty key is replaced for good, so steps without a key of their own share one bubble.
    if (_key.empty())
        _key = "default";
    _currentIndex = 0;
    // The first use of a key adds an empty entry, which reads as no bubble, just like an entry
    // whose object has been destroyed.
    _playObject = (*retained)[_key];
    // A step without lines makes no bubble; `doNext` then goes straight to its end, where an
    // existing one may be dismissed.
    if (!_playObject && !_dialogs.empty()) {
        if (!_dialogTemplate || !_dialogTemplate->prototype()->component<ITutorialDialog>()) {
            reportMissingTemplate("Dialog");
            return playCallback();
        }
        _playObject = (*retained)[_key] = _dialogTemplate->make();
    }
    doNext();
}

void Dialog::doNext() {
    if (_currentIndex >= _dialogs.size() || !_playObject) {
        // The two other modes leave the bubble in the map for a later step with this key.
        if (_clearingMode == ClearingMode::Clear || _clearingMode == ClearingMode::ClearIntroOutro)
            dismiss();
        return playCallback();
    }
    ValueMap data;
    // The step's own data comes second and wins: if `_data` has 1 under a name and `stepData()`
    // has 2, the bubble gets 2.
    for (const Value &source : {_data.empty() ? Value() : json::decode(_data), stepData()})
        for (const auto &[key, value] : source.map())
            data.set(key, value);
    // The bubble may call back when this step is gone or no longer active, and there would be no
    // current line to end.
    const auto read = [self = Ref(this)] {
        if (self && self->active)
            self->afterText();
    };
    _playObject->component<ITutorialDialog>()->play(_speaker, _dialogs[_currentIndex].words(), read, data, parent);
}

// Another tutorial with the same key may take the bubble with it, and nobody could confirm the line.
void Dialog::update() {
    if (!active || _playObject)
        return;
    // A duration still running would end the line a second time. With the bubble gone, `doNext`
    // then finishes the whole step, whatever lines are left.
    _ending.cancel();
    doneCurrent();
}

void Dialog::afterText() {
    const DialogText &line = _dialogs[_currentIndex];
    switch (line.endingMode) {
    case DialogText::EndingMode::None:
        return doneCurrent();
    case DialogText::EndingMode::Duration:
        _ending = after(line.endingDelay, this, [this] { doneCurrent(); });
        return;
    case DialogText::EndingMode::WaitForTap:
        const auto catcher = SharedTutorialBlock::Make(CanvasManager::Layer::DoNotDestroy);
        catcher->allowClickAnywhere = true;
        listen(catcher->OnBlockHit, [this] { doneCurrent(); });
        _tapToContinue = &catcher->object();
        _tapToContinue->setName("DialogTapBlocker");
    }
}

void Dialog::doneCurrent() {
    if (_tapToContinue)
        _tapToContinue->destroy();
    // The index moves on here, while `line` still refers to the line that has just ended.
    if (const DialogText &line = _dialogs[_currentIndex++]; line.hasBlocker && line.blocker)
        line.blocker->destroy();
    doNext();
}

void Dialog::dismiss() {
    // The key may belong to another bubble by now, and that one must stay.
    if (!_playObject || (*retained)[_key] != _playObject)
        return;
    // The entry goes first, so that a later step with this key makes a new bubble and does not
    // pick up the one being cleared.
    retained->erase(_key);
    _playObject->component<ITutorialDialog>()->clear();
}

void Dialog::cleanUp() {
    TutorialStep::cleanUp();
    _ending.cancel();
    // Unlike `dismiss`, this destroys the bubble even if it was to be retained. Its entry stays in
    // the map but reads as empty, so the next `play` makes a new one.
    for (const Object &made : {_playObject, _tapToContinue})
        if (made)
            made->destroy();
}

} // namespace Vostrand::Tutorial
