/*
 * Holds three callbacks and runs the one whose button was tapped. `Make` opens the dialog and
 * hands them to `make`; each tap goes through `choose`, which closes the dialog afterwards.
 */
#include "social/friends/ModalBlockOrReport.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalBlockOrReport, MonoModal) {
    method("tapBlock", &ModalBlockOrReport::tapBlock);
    method("tapReport", &ModalBlockOrReport::tapReport);
    method("tapBoth", &ModalBlockOrReport::tapBoth);
}

Ref<ModalBlockOrReport> ModalBlockOrReport::Make(Choice block, Choice report, Choice both) {
    const auto dialog = open<ModalBlockOrReport>("modal/modalBlockOrReport");
    if (dialog)
        dialog->make(std::move(block), std::move(report), std::move(both));
    return dialog;
}

void ModalBlockOrReport::make(Choice block, Choice report, Choice both) {
    _block = std::move(block);
    _report = std::move(report);
    _both = std::move(both);
}

void ModalBlockOrReport::choose(const Choice &choice) {
    // A choice may be left empty; its button then just closes the dialog.
    if (choice)
        choice();
    close();
}
