#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class SharedPuzzlePiece;

// One thing that `ModalGiftQuickPick` offers, and how many the player can spare. Its data is the player's row of a club
// item, or that of a puzzle piece with "completed" and perhaps "featured".
class ChickletGiftQuickPick : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapSend();

private:
    void showPiece(TieInDataSource &data);
    void showClubItem(TieInDataSource &data);

    Object _image;
    Object _featured;

    std::shared_ptr<MarrowenRow> _row;
    engine::Ref<SharedPuzzlePiece> _art;
};
