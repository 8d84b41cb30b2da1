/*
 * Hands a line's data to the TieInDispatcher on the same object.
 */
#include "clubs/chat/ChickletChatMessage.h"

#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"

REGISTER(ChickletChatMessage, MonoChicklet) {}

void ChickletChatMessage::setMessage(const TieInDataSource &data) {
    object().component<TieInDispatcher>()->dispatch(data);
}
