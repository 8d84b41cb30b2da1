/*
 * Passes calls from screens and tutorials on to the one chat panel. The panel is looked up again
 * on each call, and started() makes one where none exists. For a tutorial, the panel changes its
 * canvas layer and later changes back.
 */
#include "clubs/chat/ChatInvoker.h"

#include "clubs/chat/SharedChatClient.h"
#include "engine/object/Register.h"
#include "server/commands/catalogue/TutorialCommands.h"
#include "ui/canvas/CanvasManager.h"

static void moveTo(CanvasManager::Layer layer) {
    if (const auto chat = SharedChatClient::Singleton())
        TransformExtensions::SetCanvasLayer(chat->object(), layer);
}

REGISTER(ChatInvoker, engine::Component) {
    method("showChat", &ChatInvoker::showChat);
    method("hideChat", &ChatInvoker::hideChat);
    method("beginTutorial", &ChatInvoker::beginTutorial);
    method("endTutorial", &ChatInvoker::endTutorial);
    method("seenChat", &ChatInvoker::seenChat);
}

// Also after a scene load in mid-tutorial, which takes the panel with it.
void ChatInvoker::started() {
    if (!SharedChatClient::Singleton())
        SharedChatClient::Make();
}

void ChatInvoker::showChat() {
    if (const auto chat = SharedChatClient::Singleton())
        chat->setChatActive(true);
}

void ChatInvoker::hideChat() {
    if (const auto chat = SharedChatClient::Singleton())
        chat->setChatActive(false);
}

void ChatInvoker::beginTutorial() {
    moveTo(CanvasManager::Layer::TopMost);
}

// This is the layer that SharedChatClient::make() puts the panel on, so the call restores its
// usual place.
void ChatInvoker::endTutorial() {
    moveTo(CanvasManager::Layer::DoNotDestroy);
}

// This goes straight to the server and needs no panel.
void ChatInvoker::seenChat() {
    ServerBase::TutorialSeen2("seen_chat", "", nullptr);
}
