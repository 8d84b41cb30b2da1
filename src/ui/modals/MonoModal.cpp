/*
 * Opens, lists and closes dialogs. `make` puts a dialog on its layer, adds it to the shared list
 * in `process`, starts its music and ends with `onMake`; the variant with data only parents it and
 * dispatches. Both ways of closing pass through `beginClosing`. `close` then destroys the object,
 * which leads to `withdraw` by way of `onDestruction`, while `closeAndRetain` hides it and
 * withdraws it directly. Pauses are a counter over the root canvas group.
 */
#include "ui/modals/MonoModal.h"

#include "core/config/Config.h"
#include "core/creation/Creation.h"
#include "core/reporting/ErrorReporting.h"
#include "core/states/Continuation.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/StackTrace.h"
#include "engine/base/Static.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/modals/ModalStack.h"
#include "ui/modals/OpenModal.h"
#include "ui/sound/Music.h"

using namespace engine;

namespace {

struct Process {
    std::vector<Ref<MonoModal>> open;
    Event<Ref<MonoModal>> onOpen;
    Event<Ref<MonoModal>> onClose;
};
Static<Process> process;

// At once, or when its bundle has come.
void createThen(const std::string &source, std::function<void(const Ref<SceneObject> &)> onCreate) {
    const auto creator = std::make_shared<Helpers::CreatorSceneObject>(nullptr);
    // On a failure only this line is logged; `onCreate` doesn't run, and so neither does an
    // initialization.
    creator->onFailed = [source] { log::error("there is no template " + source + " for a dialog"); };
    creator->create<SceneObject>(source, [=](const auto &made) { onCreate(made.template as<SceneObject>()); });
}

} // namespace

REGISTER(MonoModal, MonoStateMachine) {
    field("scaleMode", &MonoModal::scaleMode);
    field("_layer", &MonoModal::_layer);
    field("_music", &MonoModal::_music);
    method("close", &MonoModal::close);
    method("closeAndRetain", &MonoModal::closeAndRetain);
    method("restore", &MonoModal::restore);
    method("CloseAll", &MonoModal::CloseAll);
}

const std::vector<Ref<MonoModal>> &MonoModal::OpenModals() {
    return process->open;
}
Event<Ref<MonoModal>> &MonoModal::OnModalOpen() {
    return process->onOpen;
}
Event<Ref<MonoModal>> &MonoModal::OnModalClose() {
    return process->onClose;
}

// --- Opening ---

MonoModal::Object MonoModal::createObject(std::string_view path, const Object &parent) {
    return Helpers::create(path, {}, parent);
}

// Its shade would block the game for ever.
void MonoModal::discard(SceneObject &made, const ClassInfo &missing) {
    log::error("the dialog \"" + std::string(made.name()) + "\" needs a <" + missing.name() + "/> on its root");
    made.destroy();
}

// A dialog that a screen of the game's stack opens would lie behind that screen, unseen.
MonoModal::Object MonoModal::parentOn(CanvasManager::Layer layer) {
    const bool isHidden = layer == CanvasManager::Layer::Modal && ModalStack::IsCovered();
    return CanvasManager::GetLayer(isHidden ? CanvasManager::Layer::TopMost : layer);
}

void MonoModal::Make(Initialization initialization, std::string_view key) {
    const auto row = OpenModal::Find(key);
    if (!row) {
        log::error("the table prefabs has no dialog with the key \"" + std::string(key) + "\"");
        return;
    }
    createThen(row->getString("path"), [row, initialization](const Object &made) {
        const auto modal = dialogOn<MonoModal>(made);
        if (!modal)
            return;
        // The row goes in first, so that both the initialization and `onMake` can read `data()`.
        modal->initializeTypeRow(row);
        if (initialization)
            guarded([&] { initialization(modal); });
        // The initialization may have closed the dialog, which clears this reference.
        if (!modal)
            return;
        modal->make();
    });
}

Ref<MonoModal> MonoModal::Make(const TieInDataSource &data) {
    // Shared with the closure, because the template may come after this method has returned. The
    // caller then has got null, and the late result is written where nobody reads it.
    const auto opened = std::make_shared<Ref<MonoModal>>();
    if (data.hasColumn("_prefab"))
        createThen(data.getString("_prefab"), [data, opened](const Object &made) {
            if (const auto modal = dialogOn<MonoModal>(made))
                *opened = modal->make(data);
        });
    return *opened;
}

void MonoModal::initializeTypeRow(const std::shared_ptr<TypeRow> &row) {
    _type = row;
    _data = row->getJsonDictionary("data").map();
}

void MonoModal::make() {
    // From here on `setLayer` moves the object at once; before, it only stores the layer for this
    // method to use.
    _initialized = true;
    object().setParent(parentOn(_layer), false);
    announce();
    if (const float scale = restingScale(); scale != 1)
        object().transform().setLocalScale({scale, scale, 1});
    if (!_music.empty())
        Helpers::MusicStartNew(_music);
    onMake();
}

Ref<MonoModal> MonoModal::make(const TieInDataSource &data) {
    object().setParent(parentOn(CanvasManager::Layer::Modal), false);
    return processAndDispatch(data);
}

Ref<MonoModal> MonoModal::processAndDispatch(const TieInDataSource &data) {
    const auto dispatcher = object().component<TieInDispatcher>();
    if (!dispatcher)
        return this;
    if (data.hasColumn("_modal_music")) {
        Helpers::MusicStartNew(data.getString("_modal_music"));
        // Tied to `onClose`, so hiding the dialog with `closeAndRetain` brings the main music back
        // as well.
        onClose.listen(nobody, [] { Helpers::MusicRestartMain(); });
    }
    dispatcher->dispatch(data);
    return this;
}

Ref<MonoModal> MonoModal::setLayer(CanvasManager::Layer layer) {
    _layer = layer;
    if (_initialized)
        object().setParent(parentOn(layer), false);
    return this;
}

float MonoModal::restingScale() const {
    // `Default` is replaced by the configured mode first. `Scale75` gives 0.75 on a big screen and
    // 1 on a small one; `ScaleNone` gives 1 on both.
    const ScaleMode mode = scaleMode == ScaleMode::Default ? Config::ModalScalingDefault : scaleMode;
    return mode == ScaleMode::Scale75 && Helpers::IsBigScreen() ? 0.75f : 1;
}

void MonoModal::announce() {
    // Keeps each dialog in the list once: `restore` on one that was never withdrawn neither adds
    // it again nor raises `onOpen`.
    if (std::ranges::count(process->open, handle(), &Ref<MonoModal>::handle) > 0)
        return;
    process->open.emplace_back(this);
    process->onOpen.raise(this);
}

// --- Closing ---

void MonoModal::CloseAll() {
    for (const Ref<MonoModal> &modal : Scene::all<MonoModal>())
        if (modal)
            modal->close();
}

// False when it is closed already, or a handler has seen to that.
bool MonoModal::beginClosing() {
    // `_closing` is set while the `onClosing` handlers run, so a handler that calls `close`
    // returns here instead of starting a second round. It is reset afterwards because a retained
    // dialog can be restored and closed again.
    if (!handle().exists() || std::exchange(_closing, true))
        return false;
    onClosing.raise();
    _closing = false;
    return true;
}

void MonoModal::close() {
    if (!beginClosing())
        return;
    object().destroy();
    onClose.raise();
}

void MonoModal::closeAndRetain() {
    if (!beginClosing())
        return;
    object().setActive(false);
    onClose.raise();
    // Nothing was destroyed, so `onDestruction` doesn't do this here.
    withdraw();
}

void MonoModal::restore() {
    // After `closeAndRetain` the dialog is no longer listed; it joins again at the end, as the
    // newest.
    announce();
    object().setActive(true);
}

void MonoModal::then(Owner owner, std::function<void()> continuation) {
    onClose.listen(nobody, Continuation::Make(object(), std::move(owner), std::move(continuation)));
}

void MonoModal::onDestruction() {
    MonoStateMachine::onDestruction();
    // Reached on every way to destruction, not just through `close`. A dialog without `_music`
    // leaves what is playing alone.
    if (!_music.empty())
        Helpers::MusicRestartMain();
    withdraw();
}

void MonoModal::withdraw() {
    std::erase_if(process->open, [this](const Ref<MonoModal> &modal) { return modal.handle() == handle(); });
    // Raised without a look at whether the dialog was listed, so listeners also hear of dialogs
    // that were never announced.
    process->onClose.raise(this);
}

// --- Pauses ---

std::function<void()> MonoModal::interactabilityPause(float autoRelease) {
    // Looked up at the first pause and then kept; until then `rootCanvasGroup` returns null.
    if (!_rootCanvasGroup)
        _rootCanvasGroup = object().component<CanvasGroup>();
    if (!_rootCanvasGroup)
        return nullptr;
    _rootCanvasGroup->setInteractable(false);
    ++_interactabilityPause;
    // Each pause has its own release, which counts once even if it is called early and the time
    // runs out later. With two pauses the counter is 2; the first release makes it 1 and the
    // buttons stay off, the second makes it 0 and they work again. A release after the dialog has
    // gone does nothing.
    return once(
        [modal = Ref(this)] {
            if (modal)
                modal->interactabilityResume();
        },
        autoRelease);
}

void MonoModal::interactabilityResume() {
    if (--_interactabilityPause < 0) {
        // Left at -1, the next pause would only bring the counter to 0, and `isPaused` would be
        // false during it.
        _interactabilityPause = 0;
        ErrorReporting::ErrorOccured("Modal pause Less than 0.  This shouldn't happen!?", LogLevel::Error, -1,
                                     currentStack());
    }
    if (_interactabilityPause == 0 && _rootCanvasGroup)
        _rootCanvasGroup->setInteractable(true);
}
