/*
 * Opens a gift dialog with the sender and amount as its template values, then sends a server
 * command on a tap and closes only in the success callback.
 */
#include "dev/SampleGift.h"

#include "engine/object/Register.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/dialogs/Asking.h"

using namespace engine;

REGISTER(SampleGift, MonoModal) {
    method("tapTake", &SampleGift::tapTake);
}

Ref<SampleGift> SampleGift::Make(std::string_view sender, int amount) {
    return open<SampleGift>("dev/dialogs/gift", ValueMap{{"sender", sender}, {"amount", amount}});
}

void SampleGift::tapTake() {
    Server::Null{Asking::successOrMessage(*this, [this](const auto &) { close(); })};
}
