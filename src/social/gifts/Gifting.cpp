#include "social/gifts/Gifting.h"

#include "core/values/Conversion.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "server/chat/SocketManager.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "ui/dialogs/ModalMessage.h"

static void tellOfFailure() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.GIFT_NOT_SENT"));
}

static std::shared_ptr<TypeRow> find(const char *table, int id) {
    return TypeSelect::Select("gifting")->where("type_table", "=", table)->where("type_id", "=", id)->first();
}

std::shared_ptr<TypeRow> Gifting::ofPuzzle(int puzzleId) {
    return find("collections", puzzleId);
}

std::shared_ptr<TypeRow> Gifting::ofClubItem(int itemId) {
    return find("club_collection_items", itemId);
}

void Gifting::give(const std::shared_ptr<TypeRow> &gift, const User &recipient, std::function<void()> sent,
                   const std::string &rowKey) {
    if (!gift)
        return tellOfFailure();
    const auto answered = [sent = std::move(sent), id = recipient.id()](const ServerRequest::Ref &answer) {
        if (!answer->succeeded())
            return tellOfFailure();
        sent();
        SocketManager::P2PSendMessage(id, "MSG", {}, true); // a letter comes with it
    };
    ServerBase::GiftingSendAmount(gift->id(), Helpers::ToInt32(recipient.id()), 1, answered, rowKey);
}
