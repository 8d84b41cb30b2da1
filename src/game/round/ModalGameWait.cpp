/*
 * Delays a waiting dialog, shows it if the wait lasts, and hands back a function that ends the
 * wait. One shared Wait record ties together the timer, the dialog once it is open, and that
 * returned function.
 */
#include "game/round/ModalGameWait.h"

#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/Text.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(ModalGameWait, MonoModal) {
    field("_words", &ModalGameWait::_words).required();
    method("tapLeave", &ModalGameWait::tapLeave);
}

struct ModalGameWait::Wait {
    Owner owner;
    std::string words;
    std::function<void()> leave;
    int pages;
    Delay next;
    Ref<ModalGameWait> dialog;
};

std::function<void()> ModalGameWait::Begin(Owner owner, std::string words, std::function<void()> leave, int pages) {
    constexpr float secondsOfPatience = 1.5f;
    const auto wait = std::make_shared<Wait>(Wait{owner, std::move(words), std::move(leave), pages, {}, nullptr});
    wait->next = after(secondsOfPatience, owner, [wait] { show(wait); });
    return [wait] {
        // Covers both cases: before the dialog opens the timer is cancelled, afterwards the dialog
        // is closed. Calling it a second time does no harm, and StateFetching does so.
        wait->next.cancel();
        if (wait->dialog)
            wait->dialog->close();
    };
}

void ModalGameWait::show(const std::shared_ptr<Wait> &wait) {
    constexpr float glance = 0.2f;
    // While more pages are open than at the start of the wait, this looks again every 0.2 seconds.
    // With pages at 0, one open page is enough to hold the dialog back.
    if (const auto pages = ModalStack::Current(); pages && pages->stackSize() > wait->pages) {
        wait->next = after(glance, wait->owner, [wait] { show(wait); });
        return;
    }
    wait->dialog = open<ModalGameWait>("modal/modalGameWait");
    wait->dialog->_words->setKey(wait->words);
    wait->dialog->_leave = wait->leave;
}

void ModalGameWait::tapLeave() {
    // Taking the callback out first lets it run once at most, even if leaving closes this dialog
    // or the button is tapped again.
    if (const auto leave = std::exchange(_leave, nullptr))
        leave();
    close();
}
