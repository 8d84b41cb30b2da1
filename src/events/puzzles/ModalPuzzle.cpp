#include "events/puzzles/ModalPuzzle.h"

#include "clubs/chat/SharedChatClient.h"
#include "clubs/membership/Alliance.h"
#include "contract/ChatRooms.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/ui/Button.h"
#include "events/puzzles/ModalPuzzleBook.h"
#include "events/puzzles/ModalPuzzleReward.h"
#include "events/puzzles/SharedPuzzle.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/rewards/MLDisplay.h"
#include "ui/text/CountdownLabel.h"
#include "ui/text/Localization.h"

#include <algorithm>

using namespace engine;

namespace {

using Speaker = SharedChatClient::MessageType;

bool postInClubChat(Speaker speaker, const std::string &note) {
    return SharedChatClient::InjectMessage(speaker, ChatRoomId::Club, note, true);
}

void tellClubOfCompletion(int clubPoints) {
    const auto me = Game::Me();
    if (const auto club = me->alliance())
        postInClubChat(Speaker::System,
                       LocalizationLoader::GetLocalized(Localization::PUZZLE_FINISH_STREAK,
                                                        {me->name(), club->getInt("puzzle_completed_count"),
                                                         Helpers::Grouped(clubPoints),
                                                         (*me)["personal"]->getOrCreate({})->getInt("puzzle_streak")}));
}

} // namespace

struct ModalPuzzle::StateClaiming : ParentState<ModalPuzzle> {
    void enter(const ValueMap &) override {
        const int puzzle = _m->_event->subType();
        Asking::once("puzzle " + std::to_string(puzzle),
                     whileIn(*this, [this](const ServerRequest::Ref &s) { afterClaim(*s); }),
                     [puzzle](const Asking::Answer &answered) { ServerBase::CollectionComplete(puzzle, answered); });
    }
    void afterClaim(const ServerRequest &s) {
        if (!s.succeeded())
            return refused();
        const auto paid = MarrowenML::Make(Helpers::jsonArray(s.parsed(), "paid").list());
        ModalPuzzleReward::Make(_m->_event->subType(), paid, false)->then(_m.get(), [dialog = _m] {
            dialog->detectState();
        });
        tellClubOfCompletion(Helpers::ToInt32(s.parsed()["clubPoints"]));
    }
    // For a puzzle that ended meanwhile the reward comes by letter.
    void refused() {
        const auto dialog = _m;
        dialog->detectState();
        if (dialog->isIn<StateReady>())
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
    }
};

REGISTER(ModalPuzzle, StackableModal) {
    field("_gridExtraPieces", &ModalPuzzle::_gridExtraPieces).required();
    field("_timeLeftText", &ModalPuzzle::_timeLeftText).required();
    field("_puzzleAskButton", &ModalPuzzle::_puzzleAskButton).required();
    field("_rewardDisplay", &ModalPuzzle::_rewardDisplay).required();
    method("Make", &ModalPuzzle::Make);
    method("tapClaim", &ModalPuzzle::tapClaim);
    method("tapAskPuzzle", &ModalPuzzle::tapAskPuzzle);
    method("tapPuzzleBook", &ModalPuzzle::tapPuzzleBook);
    state<StateLoading>("StateLoading");
    state<StateInProgress>("StateInProgress");
    state<StateReady>("StateReady");
    state<StateClaiming>("StateClaiming");
    state<StateComplete>("StateComplete");
}

Ref<ModalPuzzle> ModalPuzzle::Make() {
    const auto dialog = open<ModalPuzzle>("modal/modalPuzzle");
    if (dialog)
        dialog->make();
    return dialog;
}

void ModalPuzzle::make() {
    _puzzleAskButton->object().setActive(false);
    toState<StateLoading>();
    after(0, this, [this] { populate(Puzzle::RunningEvent()); });

    // One answer may change all pieces, and the claim with them.
    _puzzleDisplay = object().componentBelow<SharedPuzzle>();
    listen(Puzzle::PiecesOfPlayer()->OnFrameAfterChange, [this] { handlePuzzleUpdate(); });
}

void ModalPuzzle::handlePuzzleUpdate() {
    _puzzleDisplay->refresh();
    if (!isIn<StateInProgress>()) // not filled yet, or a reward is under way
        return;
    showProgress();
    if (Puzzle(*_event).hasAllPieces())
        detectState();
}

void ModalPuzzle::showProgress() {
    const Puzzle puzzle(*_event);
    TieInDataSource data(_type);
    data.set("found", std::to_string(puzzle.found()) + "/" + std::to_string(puzzle.pieceCount()));
    data.set("completions", Helpers::Grouped(puzzle.completions()));
    processAndDispatch(data);
}

void ModalPuzzle::populate(const EventSync::EventRef &e) {
    _type = e ? Puzzle(*e).type() : nullptr;
    if (!_type) { // the game hears of the next one only a while after the last has ended
        after(1, this, [this] {
            _puzzleDisplay->hardRefresh();
            populate(Puzzle::RunningEvent());
        });
        return;
    }
    _event = e;
    showProgress();

    const Puzzle puzzle(*e);
    Puzzle::Pieces extras = puzzle.piecesWithMoreThan(puzzle.hasClaimed() ? 0 : 1);
    std::ranges::sort(extras, Puzzle::sortByIndex);
    _gridExtraPieces->fillWith(extras);
    _gridExtraPieces->updateMessages();
    _rewardDisplay->fillDisplay(_type->getMML("payout"));
    _timeLeftText->object().setActive(true);
    _timeLeftText->setEnd(e->endTime());
    detectState();
}

void ModalPuzzle::detectState() {
    const Puzzle puzzle(*_event);
    if (puzzle.hasClaimed())
        toState<StateComplete>();
    else if (puzzle.hasAllPieces())
        toState<StateReady>();
    else {
        toState<StateInProgress>();
        _puzzleAskButton->object().setActive(Game::Me()->alliance() != nullptr);
    }
}

void ModalPuzzle::tapClaim() {
    if (isIn<StateReady>())
        toState<StateClaiming>();
}

void ModalPuzzle::tapAskPuzzle() {
    const auto ask = [dialog = Ref(this)] {
        if (dialog)
            dialog->askForPuzzlePieces(EventSync::Current(EventType::Puzzle));
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized(Localization::PUZZLE_PIECE_ASK_CONFIRM), nullptr, ask, nullptr,
                       LocalizationLoader::GetLocalized("Source.ASK"),
                       LocalizationLoader::GetLocalized("Source.CLOSE"));
}

void ModalPuzzle::askForPuzzlePieces(const EventSync::EventRef &e) {
    const std::string missing = e ? Puzzle(*e).listMissing(Helpers::settingInt("max_ask_puzzle_pieces")) : "";
    if (missing.empty() ||
        !postInClubChat(Speaker::User, LocalizationLoader::GetLocalized(Localization::PUZZLE_PIECE_ASK) + missing))
        return;
    _puzzleAskButton->setInteractable(false);
    after(Helpers::settingFloat("puzzle_ask_cooldown"), this, [this] { afterCooldown(); });
}

void ModalPuzzle::afterCooldown() {
    _puzzleAskButton->setInteractable(true);
}

void ModalPuzzle::tapPuzzleBook() {
    ModalPuzzleBook::Make();
}
