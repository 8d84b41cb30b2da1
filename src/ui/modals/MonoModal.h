#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/draw/CanvasGroup.h"
#include "ui/binding/TieInDataSource.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/input/IBackReceiver.h"
#include "ui/modals/ModalScaleMode.h"

// The base of every dialog. A dialog is made from a template, lies on a canvas layer while it is open, and is destroyed
// when it closes. To add one, write
//
// 1. a class, here "ModalGift", that derives from this one and says `REGISTERED;`, with this in its source:
//
//        REGISTER(ModalGift, MonoModal) {
//            method("tapTake", &ModalGift::tapTake); // for a button's click="#modalGift.tapTake"
//        }
//        Ref<ModalGift> ModalGift::Make(int amount) {
//            return open<ModalGift>("modal/modalGift", ValueMap{{"amount", amount}}); // or a row
//        }
//
// 2. its template, which uses "modal/window" and carries `<ModalGift/>`; docs/templates.md opens with one, and
//    ARCHITECTURE.md lists the other frames. Each `TieInReceiver` in it shows one value of the data;
// 3. its words, in a table of assets/gameserver/tables/localizations/.
//
// The window brings the shade, the title, the close button, the way in and out, and their sounds. The back key closes
// the dialog in front. dev/SampleGift.h is a whole one to copy. For a full screen under the top bar see
// `StackableModal`; for questions and commands see ui/dialogs/Asking.h.
class MonoModal : public MonoStateMachine, public IBackReceiver {
    REGISTERED;

public:
    using ScaleMode = ModalScaleMode;
    using Initialization = std::function<void(const engine::Ref<MonoModal> &)>;

    // Opens the dialog of a row of the table "prefabs", at once or when its bundle has come.
    static void Make(std::string_view key) { Make(nullptr, key); }
    static void Make(Initialization initialization, std::string_view key);
    template <class T>
    static void Make(std::function<void(const engine::Ref<T> &)> initialization, std::string_view key) {
        Make(Initialization([=](const engine::Ref<MonoModal> &modal) {
                 if (initialization)
                     initialization(modal.as<T>());
             }),
             key);
    }
    // Opens the template that the data names as "_prefab", and shows the data in it. Null without one, and while its
    // bundle is still to come: the dialog then opens later.
    static engine::Ref<MonoModal> Make(const TieInDataSource &data);

    // The dialogs on which `make` ran, the oldest first. Messages, questions and the text editor aren't among them.
    static const std::vector<engine::Ref<MonoModal>> &OpenModals();
    static engine::Event<engine::Ref<MonoModal>> &OnModalOpen();
    static engine::Event<engine::Ref<MonoModal>> &OnModalClose();
    static void CloseAll();
    template <class T> static void CloseModalsOfType() {
        const std::vector<engine::Ref<MonoModal>> modals = OpenModals();
        for (auto modal = modals.rbegin(); modal != modals.rend(); ++modal)
            if (modal->as<T>())
                (*modal)->close();
    }

    // Shows the dialog on its layer and announces it.
    void make();
    // Shows it on the layer `Modal` with that data, unannounced.
    engine::Ref<MonoModal> make(const TieInDataSource &data);
    // Hands the data to the dialog's receivers; "_modal_music" in it plays until the dialog closes.
    virtual engine::Ref<MonoModal> processAndDispatch(const TieInDataSource &data);
    void initializeTypeRow(const std::shared_ptr<TypeRow> &row);
    const engine::ValueMap &data() const { return _data; } // of its row in "prefabs"
    engine::Ref<MonoModal> setLayer(CanvasManager::Layer layer);
    float restingScale() const; // 0.75 where `scaleMode` asks for it, else 1

    // Destroys the dialog, then raises `onClose`. An override does its own work first: afterwards references to the
    // dialog and its parts are null.
    virtual void close();
    // Hides it instead, until `restore`.
    void closeAndRetain();
    void restore();
    // Runs exactly once, when the dialog closes or is destroyed in another way; never after the owner has gone.
    void then(engine::Owner owner, std::function<void()> continuation);

    // Switches the dialog's buttons and the back key off. Pauses nest; the result ends this one, once, and so does the
    // time if one is given. Null for a dialog without a canvas group.
    std::function<void()> interactabilityPause(float autoRelease = 0);
    void interactabilityResume();
    bool isPaused() const { return _interactabilityPause > 0; }
    const engine::Ref<engine::CanvasGroup> &rootCanvasGroup() const { return _rootCanvasGroup; }

    void processBackInput() override { processInput(); }
    virtual void processInput() { close(); }
    virtual void processReturnInput() {} // the Return key, for the dialog in front

    engine::Event<> onClosing; // just before it is destroyed or hidden, for what sees it out
    engine::Event<> onClose;
    ScaleMode scaleMode = ScaleMode::Default;

protected:
    // A new dialog from its template, on which `make` has run. Null, and a line in the log, when the template is
    // missing or doesn't carry that class.
    template <class T> static engine::Ref<T> open(std::string_view path) {
        const engine::Ref<T> modal = dialogOn<T>(createObject(path, nullptr));
        if (modal)
            modal->MonoModal::make();
        return modal;
    }
    template <class T> static engine::Ref<T> open(std::string_view path, const TieInDataSource &data) {
        const engine::Ref<T> modal = open<T>(path);
        if (modal)
            modal->processAndDispatch(data);
        return modal;
    }
    // A new dialog in front of what that layer shows, unannounced.
    template <class T> static engine::Ref<T> create(std::string_view path, CanvasManager::Layer layer) {
        return dialogOn<T>(createObject(path, parentOn(layer)));
    }

    virtual void onMake() {} // the end of `make`, for a dialog that is opened by key
    void onDestruction() override;

    CanvasManager::Layer _layer = CanvasManager::Layer::Modal;
    std::shared_ptr<TypeRow> _type; // its row in "prefabs", if it was opened by key

private:
    template <class T> static engine::Ref<T> dialogOn(const Object &made) {
        const engine::Ref<T> modal = made ? made->component<T>() : nullptr;
        if (made && !modal)
            discard(*made, engine::ClassInfo::of<T>());
        return modal;
    }
    static void discard(engine::SceneObject &made, const engine::ClassInfo &missing);
    static Object createObject(std::string_view path, const Object &parent);
    static Object parentOn(CanvasManager::Layer layer);
    bool beginClosing();
    void announce();
    void withdraw();

    engine::ValueMap _data;
    bool _initialized = false;
    bool _closing = false;
    int _interactabilityPause = 0;
    engine::Ref<engine::CanvasGroup> _rootCanvasGroup;
    std::string _music; // the path of a play list
};
