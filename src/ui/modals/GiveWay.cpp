/*
 * Hides the first dialog but keeps it alive until the second one's `then` closes it.
 */
#include "ui/modals/GiveWay.h"

#include "ui/modals/MonoModal.h"

void giveWay(MonoModal &dialog, MonoModal &last) {
    dialog.onClosing.raise();
    dialog.object().setActive(false);
    last.then(&dialog, [&dialog] { dialog.close(); });
}
