#include "social/gifts/ModalGiftQuickPick.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "events/puzzles/Puzzle.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/gifts/Gifting.h"
#include "social/profile/PlayerFields.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

REGISTER(ModalGiftQuickPick, MonoModal) {
    field("_grid", &ModalGiftQuickPick::_grid).required();
    state<StateLoading>("StateLoading");
    state<StateGifting>("StateGifting");
}

Ref<ModalGiftQuickPick> ModalGiftQuickPick::Make(std::string_view userId, int puzzleIndex) {
    const auto dialog = open<ModalGiftQuickPick>("modal/modalGiftQuickPick");
    if (dialog)
        dialog->make(userId, puzzleIndex);
    return dialog;
}

void ModalGiftQuickPick::make(std::string_view userId, int puzzleIndex) {
    toState<StateLoading>();
    setLayer(CanvasManager::Layer::TopMost);
    _puzzleIndex = puzzleIndex;
    _who = MarrowenAuthorityServer::Singleton().get<User>(std::string(userId));
    if (const bool isLoaded = _who->name() != "0"; isLoaded)
        return afterGetPlayer();
    const auto answered = [this](const ServerRequest::Ref &answer) {
        if (answer->succeeded())
            return afterGetPlayer();
        close();
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
    };
    ServerBase::GetPlayerCard(userId, 0, {this, answered});
}

void ModalGiftQuickPick::afterGetPlayer() {
    toState<StateGifting>();
    TieInDataSource receiver;
    PlayerFields::fill(receiver, *_who);
    processAndDispatch(receiver);

    if (const auto event = EventSync::Current(EventType::ClubCollection))
        gotClubEvent(*event);
    if (const auto event = EventSync::Current(EventType::Puzzle))
        gotPuzzleEvent(*event);
    _grid->updateMessages();
    TapPause::On(_grid->cellParent()); // a second tap on what has opened the dialog gives nothing away
}

void ModalGiftQuickPick::gotClubEvent(const EventSync::Event &event) {
    const auto items = (*Game::Me())["club_collection_items"];
    _grid->fillWith(items->where("schedule_id", "=", event.schedulerId())->where("amount", ">", 0)->rows());
}

void ModalGiftQuickPick::gotPuzzleEvent(const EventSync::Event &event) {
    const Puzzle puzzle(event);
    Puzzle::Pieces spare = puzzle.piecesWithMoreThan(puzzle.hasClaimed() ? 0 : 1);
    std::ranges::stable_sort(spare, Puzzle::sortByIndex);
    for (const Puzzle::Piece &piece : spare) {
        TieInDataSource data(piece);
        data.set("completed", puzzle.hasClaimed());
        const bool isFeatured = piece->getInt("generic_index") == _puzzleIndex;
        if (isFeatured)
            data.set("featured", true);
        const MonoTray::Item cell = _grid->addDefaultChicklet(data);
        if (isFeatured) {
            _puzzleIndex = NoPiece;
            _grid->scrollToChicklet(cell, MonoTray::PlacementType::Center, nullptr, true);
        }
    }
}

bool ModalGiftQuickPick::IsPiece(const MarrowenRow &row) {
    return &row.rowSet() == Puzzle::PiecesOfPlayer().get();
}

void ModalGiftQuickPick::pickGift(const std::shared_ptr<MarrowenRow> &row) {
    const bool isPiece = IsPiece(*row);
    const auto gift =
        isPiece ? Gifting::ofPuzzle(row->getInt("collection_type")) : Gifting::ofClubItem(row->getInt("type"));
    const auto who = _who;
    const std::string rowKey = isPiece ? row->rowKey() : "";
    close();

    const auto tell = [=] {
        Server::StatsLog(isPiece ? "puzzle_pieces_gifted" : "collection_items_gifted", 1, nullptr);
        ModalMessage::Make(
            LocalizationLoader::GetLocalized(Localization::SENT_A_GIFT, {gift->getString("name"), who->name()}),
            nullptr, false, {}, "icons/gift");
    };
    Gifting::give(gift, *who, tell, rowKey);
}
