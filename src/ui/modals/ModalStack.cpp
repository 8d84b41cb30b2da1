/*
 * Keeps the full screens of a context in `_modals` and their objects under one container. `push`
 * sends the old top to the background before the new screen comes forward; `pop` takes the top off
 * the list first and lets `peek` bring up the next one when the old has closed. `makeContainer`
 * has to run before the first push, since screens are parented to the container. The static
 * methods work on the current stack, and two of them wait by asking again every `glance`.
 */
#include "ui/modals/ModalStack.h"

#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/modals/SharedModalStack.h"

using namespace engine;

REGISTER(ModalStack, Component) {
    method("pop", &ModalStack::pop);
}

Ref<ModalStack> ModalStack::Current() {
    const auto stack = Game::Context<ModalStack>();
    return stack ? stack : Scene::first<ModalStack>();
}

void ModalStack::Show(const Modal &m) {
    if (const auto stack = Current())
        stack->push(m);
    else if (m)
        m->close();
}

bool ModalStack::IsCovered() {
    const auto stack = Current();
    return stack && stack->coversDialogs();
}

static constexpr float glance = 0.1f;

void ModalStack::WhenUncovered(Owner owner, std::function<void()> next) {
    if (!IsCovered())
        next();
    else
        after(glance, owner, [owner, next = std::move(next)] { WhenUncovered(owner, next); });
}

void ModalStack::WhenFree(std::function<void()> next) {
    const auto stack = Current();
    if (!stack || !stack->isBusy())
        next();
    else if (!std::exchange(stack->_whenFree, std::move(next)))
        stack->awaitRest();
}

// A card that flies on after its draw locks the bar alone.
bool ModalStack::isBusy() const {
    const auto bar = Scene::first<SharedTopBar>();
    return (bar && bar->isLocked()) || (!_modals.empty() && _modals.back() && _modals.back()->isPaused());
}

void ModalStack::awaitRest() {
    after(glance, this, [this] {
        if (isBusy())
            awaitRest();
        else
            std::exchange(_whenFree, nullptr)();
    });
}

void ModalStack::LiftOverGame(SceneObject &object) {
    TransformExtensions::SetCanvasLayer(object, CanvasManager::Layer::TopMost, true);
    if (IsCovered())
        object.toBack();
}

void ModalStack::makeContainer(CanvasManager::Layer layer) {
    _layer = layer;
    _container = SharedModalStack::Make();
    TransformExtensions::SetCanvasLayer(_container->object(), layer);
}

void ModalStack::push(const Modal &m, bool) {
    if (!m)
        return;
    if (!_modals.empty() && _modals.back())
        _modals.back()->toBackground();
    m->object().setParent(_container->bottom(), false);
    m->toTop();
    // Tested before the screen joins the list, so this happens just for the first one.
    if (_modals.empty() && _layer > CanvasManager::Layer::Modal)
        _container->object().toFront(); // what plays on the same layer goes on behind it
    _modals.push_back(m);
    onStackSizeChanged.raise(stackSize());
}

// The lobby's screens lie behind all dialogs, and those of the table behind the dialogs that they have opened.
void ModalStack::pushInFront(const Modal &m) {
    push(m);
    if (!m)
        return;
    // Asked after `push`, so the new screen itself already counts as covering the dialogs.
    const Ref<SceneObject> layer =
        coversDialogs() ? _container->object().parent() : CanvasManager::GetLayer(CanvasManager::Layer::Modal);
    std::vector<Ref<SceneObject>> hidden;
    // Goes from the front child backwards and stops at the one that holds the container. With
    // children game, container, A, B it collects B and A and leaves the game. Those hidden already
    // aren't collected, so they stay hidden afterwards.
    for (std::size_t i = layer->childCount(); i-- > 0 && !_container->object().isBelow(*layer->child(i));)
        if (layer->child(i)->isShown())
            hidden.push_back(layer->child(i));
    for (const auto &dialog : hidden)
        dialog->setActive(false);
    m->then(layer.get(), [hidden] {
        // A dialog may have been destroyed while it was hidden; its reference is then null.
        for (const auto &dialog : hidden)
            if (dialog)
                dialog->setActive(true);
    });
}

ModalStack::Modal ModalStack::takeTop() {
    if (_modals.empty())
        return nullptr;
    const Modal top = _modals.back();
    _modals.pop_back();
    return top;
}

void ModalStack::pop() {
    if (const Modal top = takeTop()) {
        // Listening comes before `stackClose`, so that a close within that call is heard too.
        listen(top->onClose, [this] { peek(); });
        top->stackClose();
    }
}

void ModalStack::peek() {
    onStackSizeChanged.raise(stackSize());
    if (!_modals.empty() && _modals.back())
        _modals.back()->toTop();
}

bool ModalStack::coversDialogs() const {
    // A destroyed screen can still have an entry in the list; only living ones count.
    return _layer > CanvasManager::Layer::Modal && std::ranges::any_of(_modals, &Modal::exists);
}

bool ModalStack::holds(const Modal &m) const {
    return std::ranges::count(_modals, m.handle(), &Modal::handle) > 0;
}

void ModalStack::remove(const Modal &m) {
    if (!_modals.empty() && _modals.back().handle() == m.handle()) {
        pop();
        return;
    }
    // The argument may refer to an entry of `_modals` itself, which the erasing would overwrite.
    // The copy keeps the screen reachable for `stackClose`.
    const Modal leaving = m;
    std::erase_if(_modals, [&](const Modal &entry) { return entry.handle() == leaving.handle(); });
    if (leaving)
        leaving->stackClose();
}

void ModalStack::replace(const Modal &m, bool) {
    // With A, B in the stack and C coming, B is taken off, C goes over A, and only then does B
    // close. No `peek` waits for B, so A doesn't come forward in between.
    const Modal old = takeTop();
    push(m);
    if (old)
        old->stackClose();
    onStackSizeChanged.raise(stackSize());
}

// The container lies on a layer, which outlives a change of context.
void ModalStack::destroyed() {
    // `pop` drops an entry even when its screen has gone, so the loop comes to an end.
    while (!_modals.empty())
        pop();
    if (_container)
        _container->object().destroy();
}
