#include "social/gifts/FacebookGiftCounter.h"

#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/gifts/ModalFacebookGifts.h"
#include "social/network/FacebookFriendsList.h"

using namespace engine;

namespace {

struct Counts {
    std::optional<int> _FriendCount;
    std::optional<int> _Exludes;
};
Static<Counts> known;

} // namespace

REGISTER(FacebookGiftCounter, Component) {
    field("_counter", &FacebookGiftCounter::_counter).required();
    field("_counterText", &FacebookGiftCounter::_counterText).required();
}

void FacebookGiftCounter::Show(SceneObject &badge, Text &text, int count) {
    badge.setActive(count > 0);
    text.setText(std::to_string(count));
}

void FacebookGiftCounter::created() {
    _counter->setActive(false);
    if (!PublishingEngine::AuthenticationFacebook::Connected() || !ModalFacebookGifts::GiftsEnabled())
        return;
    listen(ModalFacebookGifts::OnGiftsSent(), [this] {
        known->_Exludes.reset();
        calculate();
    });
    calculate();
}

// Asks for one of the two numbers that is missing, and comes back with it.
void FacebookGiftCounter::calculate() {
    const auto learn = [self = Ref(this)](std::optional<int> &number, std::size_t count) {
        number = int(count);
        if (self)
            self->calculate();
    };
    if (!known->_FriendCount) {
        // Without the permission the list is empty, and that wouldn't hold once the player has given it.
        if (FacebookFriendsList::HasFriendlistPermissions())
            FacebookFriendsList(FacebookFriendsList::ListType::Installed,
                                [learn](const auto &friends) { learn(known->_FriendCount, friends.size()); });
    } else if (!known->_Exludes) {
        ServerBase::FacebookGiftExclude([learn](const ServerRequest::Ref &request) {
            learn(known->_Exludes, request->parsed()["who"].list().size());
        });
    } else {
        _lastCount = *known->_FriendCount - *known->_Exludes;
        Show(*_counter, *_counterText, _lastCount);
    }
}
