#pragma once

#include "ui/modals/MonoModal.h"

class MLDisplay;
class MonoTray;

// How a daily tournament has ended: its first three, the player's rank and tier, and the prize to collect. The lobby's
// queue opens it for a letter of the folder of results. Until its prize is paid the letter stays, and comes again.
class ModalPastResults : public MonoModal {
    REGISTERED;

public:
    // The callback runs exactly once, whichever way the dialog ends.
    static engine::Ref<ModalPastResults> Make(const std::shared_ptr<MarrowenRow> &message,
                                              std::function<void()> callback);

    void tapCollect();
    void processReturnInput() override { tapCollect(); }

private:
    struct StateLoading;
    struct StateLoaded;

    TieInDataSource describe() const;

    engine::Ref<MonoTray> _gridWinners;
    engine::Ref<MLDisplay> _rewardDisplay;
    std::shared_ptr<MarrowenRow> _message;
    engine::Value _meta; // "eventId", "prize", "score" and "rank"
};
