#include "social/gifts/ChickletGiftQuickPick.h"

#include "core/values/Formatting.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Colour.h"
#include "engine/object/Register.h"
#include "events/puzzles/SharedPuzzlePiece.h"
#include "social/gifts/ModalGiftQuickPick.h"

using namespace engine;

REGISTER(ChickletGiftQuickPick, MonoChicklet) {
    field("_image", &ChickletGiftQuickPick::_image).required();
    field("_featured", &ChickletGiftQuickPick::_featured).required();
    method("tapSend", &ChickletGiftQuickPick::tapSend);
}

TieInDataSource ChickletGiftQuickPick::process(TieInDataSource data) {
    _row = data.marrowenRow();
    _featured->setActive(data.hasColumn("featured"));
    if (_art)
        _art->object().destroy();
    if (ModalGiftQuickPick::IsPiece(*_row))
        showPiece(data);
    else
        showClubItem(data);
    return data;
}

void ChickletGiftQuickPick::showPiece(TieInDataSource &data) {
    _art = SharedPuzzlePiece::Make(_row->getInt("collection_type"), _row->getInt("generic_index"));
    _art->object().setParent(_image, false);
    _art->object().setSiblingIndex(0);
    _art->object().transform().setSizeDelta({500, 500});
    object().setName(_art->coordinates());

    const int keptForThePicture = data.getBool("completed") ? 0 : 1;
    data.set("title", _art->coordinates());
    data.set("image", "");
    data.set("imageColor", Colour().withAlpha(0));
    data.set("amount", "x" + Helpers::Grouped(_row->getInt("amount") - keptForThePicture));
}

void ChickletGiftQuickPick::showClubItem(TieInDataSource &data) {
    const auto type = TypeSelect::Select("club_collection_items", _row->getInt("type"));
    data.set("title", "");
    data.set("image", type ? type->getString("sprite") : "");
    data.set("imageColor", Colour());
    data.set("amount", "x" + Helpers::Grouped(_row->getInt("amount")));
}

void ChickletGiftQuickPick::tapSend() {
    object().componentAbove<ModalGiftQuickPick>()->pickGift(_row);
}
