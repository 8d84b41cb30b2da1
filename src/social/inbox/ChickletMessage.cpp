#include "social/inbox/ChickletMessage.h"

#include "core/config/Config.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Translations.h"
#include "engine/value/Json.h"
#include "engine/value/Unicode.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/friends/ModalBlockOrReport.h"
#include "social/inbox/ModalMessageCompose.h"
#include "social/inbox/ModalMessages.h"
#include "social/profile/ModalPlayerCard.h"
#include "social/profile/PlayerFields.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

REGISTER(ChickletMessage, MonoChicklet) {
    field("_replyArea", &ChickletMessage::_replyArea).required();
    field("_buttonOpenName", &ChickletMessage::_buttonOpenName).required();
    field("_buttonReport", &ChickletMessage::_buttonReport).required();
    field("_buttonReply", &ChickletMessage::_buttonReply).required();
    field("_openAttachmentButton", &ChickletMessage::_openAttachmentButton).required();
    field("_alreadyOpen", &ChickletMessage::_alreadyOpen).required();
    field("_avatarArea", &ChickletMessage::_avatarArea).required();
    method("tapDelete", &ChickletMessage::tapDelete);
    method("tapOpenAttachment", &ChickletMessage::tapOpenAttachment);
    method("tapName", &ChickletMessage::tapName);
    method("tapReport", &ChickletMessage::tapReport);
    method("tapReply", &ChickletMessage::tapReply);
    state<StateRegular>("StateRegular");
    state<StateSystem>("StateSystem");
}

std::string ChickletMessage::RenderMessageBody(const MarrowenRow &row) {
    std::string body = row.getString("body");
    if (const auto id = convert::parseInteger(body); id && !row.getBool("p2p"))
        if (const auto words = TypeSelect::Select("message_templates", *id))
            body = words->getString("body");
    const Value vars = json::decode(row.getString("vars"));
    for (const auto [key, value] : vars.map()) {
        const std::string placeholder = "%" + std::string(key) + "%";
        const std::string text =
            unicode::isolated(value.isNumber() ? Helpers::Grouped(value.number()) : convert::toText(value));
        for (auto at = body.find(placeholder); at != body.npos; at = body.find(placeholder, at + text.size()))
            body.replace(at, placeholder.size(), text);
    }
    return body;
}

TieInDataSource ChickletMessage::process(TieInDataSource letter) {
    const MarrowenRow &row = *letter.marrowenRow();
    _id = row.getInt("id");
    const int age = std::max(1, ServerTime::Now() - row.getInt("send_time"));
    letter.set("time", Translations::words("Source.MESSAGE_SENT_AGE", {Helpers::TimeToHuman(age, 2, true)}));
    letter.set("body", RenderMessageBody(row));
    letter.set("new", letter.getBool("new") || row.getInt("read_time") == 0);
    showSender(letter);
    showAttachment(letter);
    showReply(letter);
    return letter;
}

void ChickletMessage::showSender(TieInDataSource &letter) {
    const MarrowenRow &row = *letter.marrowenRow();
    const auto sender = MarrowenAuthorityServer::Singleton().get<User>(row.getString("sender"));
    _who = row.getInt("sender") > 0 ? sender : nullptr;
    PlayerFields::fill(letter, *sender);
    letter.set("from", _who ? row.getString("sender_name") : Config::AppName);
    for (const Object &button : {_buttonReply, _buttonReport, _buttonOpenName})
        button->setActive(_who != nullptr);
    if (_who)
        _avatarArea->toState<StateRegular>();
    else
        _avatarArea->toState<StateSystem>();
}

void ChickletMessage::showAttachment(TieInDataSource &letter) {
    MarrowenRow &row = *letter.marrowenRow();
    const std::string attachment = row.getString("attachment");
    const bool present = attachment != "[]" && !attachment.empty() && attachment != "0";
    const bool opened = present && row.getInt("att_opened") > 0;
    _hasPendingAttachment = present && !opened;
    letter.set("attachment", present);
    letter.set("attachment_mml", MarrowenML::Make(Value(present ? attachment : "[]")));
    letter.set("attachment_opened", opened);
    letter.set("attachment_unopened", _hasPendingAttachment);
    _alreadyOpen->setActive(opened);
    _openAttachmentButton->setActive(_hasPendingAttachment);
    // The row changes only once the payout was seen.
    const auto changed = [this](const std::shared_ptr<MarrowenRow> &now) {
        if (now->getInt("att_opened") > 0)
            object().component<TieInDispatcher>()->redispatch();
    };
    _rowChanges = _hasPendingAttachment ? row.onUpdate.add(this, changed) : Subscription();
}

void ChickletMessage::showReply(TieInDataSource &letter) {
    std::string quoted = letter.marrowenRow()->getString("reply");
    std::ranges::replace_if(
        quoted, [](char sign) { return sign == '\n' || sign == '\r'; }, ' ');
    const bool answers = unicode::length(quoted) >= 2;
    _replyArea->setActive(answers);
    letter.set("reply", answers ? Translations::words("Source.REPLY_PREFIX") + unicode::isolated(quoted) : "");
}

void ChickletMessage::tapDelete() {
    if (_hasPendingAttachment)
        ModalMessage::Make(Translations::words("Source.OPEN_ATT_FIRST"));
    else
        deleteMessage();
}

void ChickletMessage::deleteMessage() {
    object().componentAbove<ModalMessages>()->deleteLetter(_id);
    object().componentAbove<MonoTray>()->remove(&object());
    object().destroy();
}

void ChickletMessage::tapOpenAttachment() {
    if (std::exchange(_opening, true))
        return;
    const auto next = Asking::successOrMessage(
        *this, [this](const auto &) { _hasPendingAttachment = false; }, [this](const auto &) { _opening = false; });
    // What was paid is shown also when the player has left the inbox.
    ServerBase::MessageOpenAttachment(_id, [next, hold = PayoutHold()](const ServerRequest::Ref &request) {
        const auto paid = request->succeeded() ? Helpers::GetMML(request->parsed()["paid"]) : nullptr;
        if (!paid || !guarded([&] { hold.present(paid); }))
            hold.release();
        next(request);
    });
}

void ChickletMessage::tapName() {
    if (_who)
        ModalStack::Show(ModalPlayerCard::Make(_who, false, false));
}

void ChickletMessage::tapReply() {
    if (_who)
        ModalStack::Show(ModalMessageCompose::Make(_who->id(), {}, _id));
}

void ChickletMessage::tapReport() {
    if (!_who)
        return;
    const auto choice = [&](const char *question, void (ChickletMessage::*send)()) {
        return [cell = Ref(this), words = Translations::words(question, {_who->name()}), send] {
            if (cell)
                Asking::confirm(*cell, words, std::bind_front(send, cell.get()));
        };
    };
    ModalBlockOrReport::Make(choice("Source.BLOCK_CONFIRM", &ChickletMessage::block),
                             choice("Source.CONFIRM_REPORT", &ChickletMessage::report),
                             choice("Source.REPORT_AND_BLOCK", &ChickletMessage::reportAndBlock));
}

void ChickletMessage::report() {
    const auto reported = [this](const auto &) { deleteAndSay("Source.MESSAGE_REPORTED"); };
    ServerBase::MessageReport(_id, "", "", Asking::successOrMessage(*this, reported));
}

void ChickletMessage::block() {
    const auto blocked = [this](const auto &) { deleteAndSay("Source.BLOCKED"); };
    ServerBase::FriendListBlock(_who->id(), Asking::successOrMessage(*this, blocked));
}

// Leaving the inbox stops neither.
void ChickletMessage::reportAndBlock() {
    const auto isReported = std::make_shared<bool>(false);
    const auto blocked = [this, isReported](const auto &) {
        if (*isReported)
            deleteAndSay("Source.BLOCKED");
        else
            ModalMessage::Make(Translations::words("Source.SOMETHING_WENT_WRONG"));
    };
    const auto answered = Asking::successOrMessage(*this, blocked);
    ServerBase::MessageReport(_id, "", "", [=, sender = _who->id()](const auto &request) {
        *isReported = request->succeeded();
        ServerBase::FriendListBlock(sender, answered);
    });
}

void ChickletMessage::deleteAndSay(const char *key) {
    ModalMessage::Make(Translations::words(key));
    deleteMessage();
}
