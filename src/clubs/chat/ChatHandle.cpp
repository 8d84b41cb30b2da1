/*
 * Works out each frame how large and how opaque the chat's handle should be, and starts a tween
 * when that differs from the frame before.
 */
#include "clubs/chat/ChatHandle.h"

#include "clubs/chat/SharedChatClient.h"
#include "core/contexts/Game.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "game/round/PlayState.h"
#include "social/lobby/ModalLobby.h"
#include "ui/input/ModalBlocker.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float seconds = 0.2f, fadedAlpha = 0.45f;

bool isAtTable() {
    return Game::Context<PlayState>().exists();
}

bool isPageOpen() {
    // The lobby is a modal too but doesn't count as a page, and null entries are skipped.
    return std::ranges::any_of(MonoModal::OpenModals(),
                               [](const Ref<MonoModal> &modal) { return modal && !modal.as<ModalLobby>(); });
}

} // namespace

REGISTER(ChatHandle, Component) {
    field("_group", &ChatHandle::_group).required();
    field("_wholeSize", &ChatHandle::_wholeSize);
    field("_slimSize", &ChatHandle::_slimSize);
}

void ChatHandle::lateUpdate() {
    // While the panel is open, both flags below come out false, so the handle is whole and opaque.
    const bool isAtEdge = !object().componentAbove<SharedChatClient>()->isOpen();
    const bool isFaded = isAtEdge && ModalBlocker::IsAnyShadeUp();
    const bool isSlim = isFaded || (isAtEdge && (isAtTable() || isPageOpen()));
    // The exchange stores the new flag and hands back the old one, so a tween starts once per
    // change and isn't restarted every frame.
    if (std::exchange(_isSlim, isSlim) != isSlim)
        resize(this, isSlim ? _slimSize : _wholeSize, seconds);
    if (std::exchange(_isFaded, isFaded) != isFaded)
        fade(_group, isFaded ? fadedAlpha : 1, seconds);
}
