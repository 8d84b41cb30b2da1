/*
 * Finds the link under a tap and follows it in one of two ways. An id made of a piece code, a bar
 * and a player's id leads to offerPiece(); other ids go to showCard(), which waits until the modal
 * stack is free.
 */
#include "clubs/chat/ChatLinkListener.h"

#include "clubs/chat/ChatMarkup.h"
#include "clubs/chat/SharedChatClient.h"
#include "core/reporting/Logging.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/value/Unicode.h"
#include "social/gifts/ModalGiftQuickPick.h"
#include "social/profile/ModalPlayerCard.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

void offerPiece(const std::string &link, int index) {
    // One pick at a time: further taps are ignored while one is in the scene.
    if (!Scene::all<ModalGiftQuickPick>().empty())
        return;
    Helpers::Log("Tapped: " + unicode::upper(link) + " " + std::to_string(index));
    // Dropping three characters removes the code and the bar: "C3|1001" leaves "1001", and the
    // index for "C3" is 12.
    if (const auto pick = ModalGiftQuickPick::Make(link.substr(3), index))
        TransformExtensions::SetCanvasLayer(pick->object(), CanvasManager::Layer::DoNotDestroy);
}

// The panel slides out for the card, and comes back after it, unless the player had left it before.
void showCard(const std::string &userId, const Ref<SharedChatClient> &chat) {
    const auto stack = ModalStack::Current();
    // Read before the card is made and pushed, because an opening modal makes the visible panel
    // slide out, and isOpen() would then be false.
    const bool comesBack = chat && chat->isOpen();
    const auto card = stack ? ModalPlayerCard::Make(userId, false, false) : nullptr;
    if (!card)
        return;
    if (comesBack)
        card->onClose.listen(chat.get(), [chat] { chat->openAgain(); });
    stack->push(card, true);
}

} // namespace

REGISTER(ChatLinkListener, Component) {
    field("_chatText", &ChatLinkListener::_chatText).required();
}

void ChatLinkListener::pointerClick(PointerEvent &event) {
    const auto chat = object().componentAbove<SharedChatClient>();
    const std::string link = _chatText->linkAt(event.position);
    if (link.empty() || !chat->isOpen()) // a second tap finds the panel on its way out
        return;
    if (const auto index = link.find('|') == 2 ? ChatMarkup::PieceIndex(link.substr(0, 2)) : std::nullopt)
        offerPiece(link, *index);
    else
        ModalStack::WhenFree([=] { showCard(link, chat); });
}
