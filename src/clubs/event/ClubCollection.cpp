/*
 * Reads a collection's items and how many of each the player holds in one schedule, and acts on
 * that. offer() branches on the amount: an item in hand leads through a confirmation and the
 * friend picker to Gifting, a lacking one to a question whether to post wishList() in the club's
 * chat. The dialogs answer through callbacks that run later, so these capture copies, not
 * references.
 */
#include "clubs/event/ClubCollection.h"

#include "clubs/chat/SharedChatClient.h"
#include "contract/ChatRooms.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/TypeTable.h"
#include "social/friends/ModalFriends.h"
#include "social/gifts/Gifting.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

void give(const ClubCollection::Item &item, const std::shared_ptr<User> &recipient) {
    // The message about the sent gift waits for Gifting's callback.
    Gifting::give(Gifting::ofClubItem(item->id()), *recipient, [=] {
        ModalMessage::Make(
            LocalizationLoader::GetLocalized("Source.GIFT_SENT", {item->getString("name"), recipient->name()}), nullptr,
            true);
    });
}

void pickRecipient(const ClubCollection::Item &item) {
    const auto picked = [item](const std::shared_ptr<User> &recipient) {
        // The friend picker leaves the stack first, whether or not anyone was picked; a null
        // recipient ends it there with nothing given.
        ModalStack::Current()->pop();
        if (recipient)
            give(item, recipient);
    };
    ModalStack::Show(ModalFriends::Make(ModalFriends::Mode::Select, picked));
}

} // namespace

ClubCollection::ClubCollection(int collectionId, int scheduleId)
    : _items(TypeSelect::Select("club_collection_items")->where("collection", "=", collectionId)->sort("id")),
      _scheduleId(scheduleId) {}

int ClubCollection::amount(const TypeRow &item) const {
    // Rows are keyed by item and schedule, so the same item held under another schedule doesn't
    // count. No row means none held.
    const auto row = (*Game::Me())["club_collection_items"]->get({item.id(), _scheduleId});
    return row ? row->getInt("amount") : 0;
}

void ClubCollection::offer(const Item &item) const {
    const std::string name = item->getString("name");
    if (const int held = amount(*item); held > 0) {
        ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.SEND_TO_FRIEND_CONF", {name, held}), nullptr,
                           [item] { pickRecipient(item); });
        return;
    }
    // The copy keeps the items and schedule alive until the answer. The wish list is put together
    // only then, from the amounts of that moment.
    const auto askForMore = [collection = *this] {
        SharedChatClient::InjectMessage(SharedChatClient::MessageType::User, ChatRoomId::Club, collection.wishList(),
                                        true);
    };
    ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.DO_NOT_HAVE_ITEM", {name}), nullptr, askForMore,
                       nullptr, LocalizationLoader::GetLocalized("Source.ASK"),
                       LocalizationLoader::GetLocalized("Source.CLOSE"));
}

std::string ClubCollection::wishList() const {
    std::string missing, extras;
    for (const Item &item : _items)
        if (const int held = amount(*item); held != 1) {
            std::string &list = held > 1 ? extras : missing;
            list += (list.empty() ? "" : ", ") + item->getString("name");
        }
    return extras.empty() ? LocalizationLoader::GetLocalized("Source.LOOKING_FOR", {missing})
                          : LocalizationLoader::GetLocalized("Source.LOOKING_FOR_EXTAS", {missing, extras});
}
