#pragma once

#include "ui/modals/StackableModal.h"

class SharedModalStack;

// The full screens of a context, one over the other under a top bar. Only the top one is in front; the others come
// forward again when it leaves. A context carries a `ModalStackMain` or a `ModalStackGame`.
class ModalStack : public engine::Component {
    REGISTERED;

public:
    using Modal = engine::Ref<StackableModal>;

    // The live context's, or that of a template shown alone; null when there is none.
    static engine::Ref<ModalStack> Current();
    // Pushes a screen onto that one. Where there is none, as once the scene was left, the screen closes again, so that
    // whoever waits for its end goes on.
    static void Show(const Modal &m);
    // Whether the player reads such a screen in front of a game and its dialogs.
    static bool IsCovered();
    // Runs that at once, or as soon as the player has closed the screens that lie over the game. For what moves to the
    // layer `TopMost` meanwhile: it would lie in front of them.
    static void WhenUncovered(engine::Owner owner, std::function<void()> next);
    // For a tap from outside, such as on a toast or in the chat: runs that at once, or as soon as the top screen takes
    // taps again. It may be drawing a card, and isn't left half-way. Of several that wait the last one counts.
    static void WhenFree(std::function<void()> next);
    // Puts something that flies over the game on the layer `TopMost`, but behind such a screen.
    static void LiftOverGame(engine::SceneObject &object);

    void push(const Modal &m, bool andLoad = false);
    // For a screen that is asked for from a dialog, or over one: the dialogs step aside for as long as it is open.
    void pushInFront(const Modal &m);
    // Closes the top screen. The one below comes forward once that has really closed.
    void pop();
    // Closes a screen wherever it lies.
    void remove(const Modal &m);
    // Closes the top screen and puts this one in its place.
    void replace(const Modal &m, bool andLoad = false);
    // Tells the size, and brings the top screen forward.
    void peek();

    int stackSize() const { return int(_modals.size()); }
    Modal top() const { return _modals.empty() ? nullptr : _modals.back(); }
    bool coversDialogs() const; // it shows a screen in front of the layer `Modal`
    bool holds(const Modal &m) const;

    engine::Event<int> onStackSizeChanged;
    engine::Event<> onBackKey; // on one of its screens; the bar treats it as a tap on its back button

    void destroyed() override;

protected:
    void makeContainer(CanvasManager::Layer layer);

    engine::Ref<SharedModalStack> _container;

private:
    Modal takeTop();
    bool isBusy() const;
    void awaitRest();

    CanvasManager::Layer _layer = CanvasManager::Layer::UI;
    std::vector<Modal> _modals; // the top one last
    std::function<void()> _whenFree;
};
