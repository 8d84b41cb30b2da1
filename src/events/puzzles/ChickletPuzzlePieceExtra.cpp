#include "events/puzzles/ChickletPuzzlePieceExtra.h"

#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/puzzles/ModalPuzzle.h"
#include "events/puzzles/SharedPuzzlePiece.h"
#include "server/chat/SocketManager.h"
#include "server/commands/catalogue/GameCommands.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ModalFriends.h"
#include "social/gifts/Gifting.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"
#include "ui/text/Localization.h"

using namespace engine;

REGISTER(ChickletPuzzlePieceExtra, MonoChicklet) {
    field("_title", &ChickletPuzzlePieceExtra::_title).required();
    field("_text", &ChickletPuzzlePieceExtra::_text).required();
    field("_holder", &ChickletPuzzlePieceExtra::_holder).required();
    method("tapMe", &ChickletPuzzlePieceExtra::tapMe);
    state<StateEmpty>("StateEmpty");
    state<StateNormal>("StateNormal");
}

TieInDataSource ChickletPuzzlePieceExtra::process(TieInDataSource d) {
    _row = d.marrowenRow();
    _collectionType = d.getInt("collection_type");
    _index = d.getInt("generic_index");

    if (_art)
        _art->object().destroy();
    _art = SharedPuzzlePiece::Make(_collectionType, _index);
    _art->object().setParent(_holder, false);
    _art->object().transform().setSizeDelta({200, 200});

    _title->object().setActive(isInDialog());
    _title->setText(_art->coordinates());
    if (isInDialog())
        object().setName(_art->coordinates());
    updateCounter();
    if (d.hasColumn("empty"))
        toState<StateEmpty>();
    else
        showPeice();
    return d;
}

bool ChickletPuzzlePieceExtra::isInDialog() const {
    return object().componentAbove<ModalPuzzle>().exists();
}

void ChickletPuzzlePieceExtra::updateCounter() {
    const auto event = EventSync::Current(EventType::Puzzle);
    _text->setText("x" + Helpers::Grouped(Puzzle(_collectionType, event ? event->id() : 0).extraCopies(_index)));
}

void ChickletPuzzlePieceExtra::showPeice() {
    if (!isIn<StateNormal>())
        toState<StateNormal>();
}

void ChickletPuzzlePieceExtra::tapMe() {
    if (isInDialog())
        Asking::confirm(*this, LocalizationLoader::GetLocalized(Localization::SEND_PIECE_CONFIRM),
                        [this] { doSend(); });
}

void ChickletPuzzlePieceExtra::doSend() {
    const auto chosen = [cell = Ref(this)](const std::shared_ptr<User> &who) {
        if (cell)
            cell->onSelect(*who);
    };
    ModalStack::Show(ModalFriends::Make(ModalFriends::Mode::Select, chosen));
}

void ChickletPuzzlePieceExtra::onSelect(const User &who) {
    ModalStack::Current()->pop();
    const auto gift = Gifting::ofPuzzle(_collectionType);
    const auto next = Asking::successOrMessage(*this, [this, name = who.name()](const auto &) { afterSend(name); });
    // The friend hears of it also when the player has left this screen.
    const auto answered = [next, id = who.id()](const ServerRequest::Ref &answer) {
        next(answer);
        if (answer->succeeded())
            SocketManager::P2PSendMessage(id, "MSG", {}, true);
    };
    ServerBase::GiftingSendAmount(gift ? gift->id() : 0, Helpers::ToInt32(who.id()), 1, answered, _row->rowKey());
}

void ChickletPuzzlePieceExtra::afterSend(const std::string &recipient) {
    Server::StatsLog("puzzle_pieces_gifted", 1, nullptr);
    ModalMessage::Make(LocalizationLoader::GetLocalized(Localization::GIFT_SENT, {_art->coordinates(), recipient}));
    if (_row->getInt("amount") > 1)
        return updateCounter();
    object().componentAbove<MonoTray>()->remove(&object());
    object().destroy();
}
