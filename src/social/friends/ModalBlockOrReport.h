#pragma once

#include "ui/modals/MonoModal.h"

// Asks what to do about a message from another player: block the sender, report it, or both. Closing it does neither.
class ModalBlockOrReport : public MonoModal {
    REGISTERED;

public:
    using Choice = std::function<void()>;

    static engine::Ref<ModalBlockOrReport> Make(Choice block, Choice report, Choice both);
    void make(Choice block, Choice report, Choice both);

    void tapBlock() { choose(_block); }
    void tapReport() { choose(_report); }
    void tapBoth() { choose(_both); }

private:
    void choose(const Choice &choice);

    Choice _block;
    Choice _report;
    Choice _both;
};
