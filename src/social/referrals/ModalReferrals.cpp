/*
 * Runs the screen for referrals: it shows the player's link, offers ways to send it, and lists the
 * players who came. `Make` sets up what is known at once, then uses the list loader's callback to
 * start two independent requests, one for a missing link and one for the players' names. The link
 * lives in the player's personal row, and `myLink` reads it afresh each time, so `showLink` can be
 * called whenever it may have changed.
 */
#include "social/referrals/ModalReferrals.h"

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "core/device/DeviceActions.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/network/ModalFacebookFriendSelect.h"
#include "social/referrals/ModalReferralRewards.h"
#include "social/referrals/ReferralGoals.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

namespace {

// Empty until the server has made one.
std::string myLink() {
    // A column that reads "0" counts as no link, so callers need to test only for an empty string.
    const std::string link = Game::Me()->personal()->getString("referral_url");
    return link == "0" ? "" : link;
}

MonoTray::DataSources referredPlayers() {
    MonoTray::DataSources players;
    if (const auto rows = Game::Me()->getRowSet("referred_users"))
        for (const auto &row : *rows) {
            // The reference points into the vector and is good only until the next `emplace_back`,
            // which may move the elements. So each player is finished within its own turn of the
            // loop.
            TieInDataSource &player = players.emplace_back(row);
            player.set("name", row->authority().get<User>(row->getString("userid"))->name());
            player.set("date", Helpers::DateToHuman(row->getDouble("time"),
                                                    LocalizationLoader::GetLocalized("Source.LONG_DATE")));
        }
    return players;
}

} // namespace

REGISTER(ModalReferrals, StackableModal) {
    field("_buttonShare", &ModalReferrals::_buttonShare).required();
    field("_buttonInvite", &ModalReferrals::_buttonInvite).required();
    // The one field that isn't required, which is why `showButtons` tests it before use.
    field("_buttonInviteQuor", &ModalReferrals::_buttonInviteQuor);
    field("_myURL", &ModalReferrals::_myURL).required();
    field("_playerTray", &ModalReferrals::_playerTray).required();
    field("_maxPayout", &ModalReferrals::_maxPayout).required();
    method("Make", &ModalReferrals::Make);
    method("tapShare", &ModalReferrals::tapShare);
    method("tapInvite", &ModalReferrals::tapInvite);
    method("tapRewardInfo", &ModalReferrals::tapRewardInfo);
}

Ref<ModalReferrals> ModalReferrals::Make() {
    const auto modal = open<ModalReferrals>("modal/modalReferrals");
    modal->_maxPayout->show(ReferralGoals::totalPayout());
    // Any edit calls `showLink`, which puts the link back, so the player can select the text but
    // not alter it for good.
    modal->showButtons();
    // The field is there to copy from.
    modal->listen(modal->_myURL->change, [modal](const auto &) { modal->showLink(); });
    modal->_playerTray->object().component<ListLoader>()->load([modal] {
        modal->determineReferralURL();
        modal->fillPlayers();
    });
    return modal;
}

void ModalReferrals::showButtons() {
    using enum DistributionPlatform;
    const auto distribution = Config::DistributionPlatform();
    // Sharing is offered only in builds for the two app stores and for development.
    _buttonShare->setActive(distribution == GooglePlay || distribution == AppleAppStore || distribution == Dev);
    _buttonInvite->setActive(PublishingEngine::AuthenticationFacebook::Connected());
    if (_buttonInviteQuor)
        _buttonInviteQuor->setActive(false);
}

void ModalReferrals::determineReferralURL() {
    // Comes before the request so that the field and the share button are right while the answer
    // is awaited: an existing link appears at once, and a missing one leaves the button locked.
    showLink();
    if (!myLink().empty())
        return;
    // The request is made only when there is no link yet. Its answer is taken from the player's
    // row by `showLink`, not from the request itself.
    ServerBase::ReferralCreateLink({this, [this](const auto &) {
                                        object().component<TieInDispatcher>()->redispatch();
                                        showLink();
                                    }});
}

void ModalReferrals::showLink() {
    // Set silently, because this also runs as the handler of the field's `change` and would
    // otherwise set off that event again.
    _myURL->setTextSilently(myLink());
    // `tapShare` puts the link into its text without a check, and relies on this lock to keep a
    // message without a link from going out.
    _buttonShare->component<Control>()->setInteractable(!myLink().empty());
}

void ModalReferrals::fillPlayers() {
    const auto list = _playerTray->object().component<ListLoader>();
    // The rows are turned into cells only after the request has succeeded, as `referredPlayers`
    // looks up each player's name. The request is tied to the list, not to the modal, since only
    // the list is touched by the answer.
    ServerBase::ReferralsNames({list.handle(), [list](const ServerRequest::Ref &request) {
                                    request->succeeded() ? list->loaded().fillWith(referredPlayers()) : list->failed();
                                }});
}

void ModalReferrals::tapShare() {
    Helpers::NativeShare(LocalizationLoader::GetLocalized("Source.PLAY_WITH_ME", {Config::AppName, myLink()}));
}

void ModalReferrals::tapInvite() {
    const std::string text = LocalizationLoader::GetLocalized("Source.COME_AND_PLAY", {Config::AppName});
    // The id is inserted without quotes, so it has to be a number for this to be valid JSON: the
    // id 42 gives {"type":"ref","ref":42}.
    const std::string data = R"({"type":"ref","ref":)" + Game::Me()->id() + "}";
    // Text and data are captured by value, because the friends are chosen long after this method
    // has returned.
    const auto send = [text, data](const ModalFacebookFriendSelect::Ids &who) {
        ModalFacebookFriendSelect::ChunkAndSend(who, text, data, "", [](int sent) {
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SENT_REQUESTS", {sent}));
        });
    };
    ModalFacebookFriendSelect::Make(send, FacebookFriendsList::ListType::Invitable);
}

void ModalReferrals::tapRewardInfo() {
    ModalReferralRewards::Make();
}
