/*
 * Opens one dialog per button with sample texts and prices. What the player chose comes back
 * through callbacks, mostly built by saying, which write a line into _said. Dialogs that offer no
 * way out are closed by showBriefly after a few seconds, so that the page stays usable.
 */
#include "dev/DialogsBoard.h"

#include "core/creation/Creation.h"
#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "dev/SampleGift.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "platform/notices/ModalConnectionError.h"
#include "platform/notices/ModalOldVersion.h"
#include "platform/notices/ModalUserBanned.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/dialogs/ModalSetField.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

// The operator decides what the markup is for: "+" makes the coins a reward in tapReward, ">=" a
// price in tapPrice. It goes into the JSON as it is, so it must need no escaping.
std::shared_ptr<MarrowenML> coins(const std::string &operation) {
    return MarrowenML::Make(R"([{"type": "cell", "rowSet": "currencies", "rowKey": "2", "column": "amount",
                                 "target": "250", "operator": ")" +
                            operation + "\"}]");
}

// For the dialogs that have no way out.
void showBriefly(const Ref<MonoModal> &modal) {
    // Named with its class, the call runs MonoModal's own close even where a dialog overrides it.
    after(4, modal.get(), [modal] { modal->MonoModal::close(); });
}

} // namespace

REGISTER(DialogsBoard, Component) {
    // Not marked as required, so a board may do without this text; saying checks for that.
    field("_said", &DialogsBoard::_said);
    method("tapMessage", &DialogsBoard::tapMessage);
    method("tapReward", &DialogsBoard::tapReward);
    method("tapLongMessage", &DialogsBoard::tapLongMessage);
    method("tapConfirm", &DialogsBoard::tapConfirm);
    method("tapPrice", &DialogsBoard::tapPrice);
    method("tapSend", &DialogsBoard::tapSend);
    method("tapGift", &DialogsBoard::tapGift);
    method("tapWindow", &DialogsBoard::tapWindow);
    method("tapPage", &DialogsBoard::tapPage);
    method("tapName", &DialogsBoard::tapName);
    method("tapNews", &DialogsBoard::tapNews);
    method("tapOffline", &DialogsBoard::tapOffline);
    method("tapOutdated", &DialogsBoard::tapOutdated);
    method("tapBanned", &DialogsBoard::tapBanned);
}

std::function<void()> DialogsBoard::saying(std::string text) const {
    // The function holds the Ref to the text and not the board, so it can be called after the
    // board is gone and then does nothing.
    return [said = _said, text = std::move(text)] {
        if (said)
            said->setText(text);
    };
}

void DialogsBoard::tapMessage() {
    ModalMessage::Make("Your letter is on its way to Dusty.")->then(this, saying("The message is closed."));
}

void DialogsBoard::tapReward() {
    ModalMessage::Make("The town thanks you, partner!", coins("+"), true, "Collect", "icons/gift");
}

void DialogsBoard::tapLongMessage() {
    std::string tale;
    // Nine times the same sentence, to see how the dialog copes with a long text.
    for (int verse = 0; verse < 9; ++verse)
        tale += "The bull ran past the saloon, and the whole town ran after the bull. ";
    ModalMessage::Make(tale);
}

void DialogsBoard::tapConfirm() {
    // The null stands where tapPrice passes its coins: this question costs nothing.
    ModalConfirm::Make("Do you really want to leave your club?", nullptr, saying("You said yes."),
                       saying("You said no."), "Leave", "Stay");
}

void DialogsBoard::tapPrice() {
    ModalConfirm::Make("Refill your pocket now?", coins(">="), saying("You said yes."), saying("You said no."));
}

void DialogsBoard::tapSend() {
    Asking::confirmAndSend(
        *this, "Send a greeting to the game server?", [](const auto &answer) { Server::Null{answer}; },
        [this](const auto &) { saying("The server greets back.")(); });
}

void DialogsBoard::tapGift() {
    SampleGift::Make("Dusty", 2500)->then(this, saying("The porch is empty."));
}

void DialogsBoard::tapWindow(const std::string &size) {
    // The size is the last part of the prefab's path, so it must match one under dev/dialogs.
    Helpers::create<MonoModal>("dev/dialogs/" + size)->make();
}

void DialogsBoard::tapPage() {
    // Unlike the windows of tapWindow, a page is handed to the ModalStack once it is made.
    ModalStack::Show(Helpers::create<StackableModal>("dev/dialogs/page")->make());
}

void DialogsBoard::tapName() {
    const auto save = [said = _said](const std::string &name) { said->setText("Howdy, " + name + "!"); };
    ModalSetField::Make("Joe", "Your name", save, ModalSetField::EditType::SingleLine, 32, 4, true)->focus();
}

void DialogsBoard::tapNews() {
    // The dialog hands over the edited text, which saying's function does not take; this wrapper
    // drops it.
    const auto save = [saved = saying("The news are out.")](const std::string &) { saved(); };
    ModalSetField::Make("We meet at sundown.\nBring your own horse.", "Club news", save,
                        ModalSetField::EditType::MultiLine, 1200)
        ->focus();
}

void DialogsBoard::tapOffline() {
    ModalConnectionError::Make(saying("Trying again."));
}

void DialogsBoard::tapOutdated() {
    showBriefly(ModalOldVersion::Make());
}

void DialogsBoard::tapBanned() {
    // The ban is given as the time of its end, not its length: now plus 190860 seconds, which is 2
    // days, 5 hours and 1 minute.
    showBriefly(ModalUserBanned::Make("Five aces up one sleeve", int(ServerTime::get()) + 2 * 86400 + 5 * 3600 + 60));
}
