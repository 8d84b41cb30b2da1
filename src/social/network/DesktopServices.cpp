/*
 * Gives a desktop its own social network and share sheet, which tell the player in a dialog what
 * was pretended or copied. `useDesktopServices()` installs both, and `pretendWebPage()` then
 * changes the installed network, so the order of the two calls matters.
 */
#include "social/network/DesktopServices.h"

#include "core/config/Config.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/device/Clipboard.h"
#include "engine/services/HostPage.h"
#include "engine/services/ShareSheet.h"
#include "social/network/PretendNetwork.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

namespace {

class DesktopNetwork : public PretendNetwork {
public:
    void request(const std::string &message, const std::vector<std::string> &friends, const std::string &data,
                 const std::string &title, Owner owner, std::function<void(Outcome)> ended) override {
        // Either button leads to an outcome for `ended`. That matters to a sender such as
        // `AppRequest`, which waits for it before the next chunk, and which stops at `Cancelled`.
        ModalConfirm::Make(
            LocalizationLoader::GetLocalized("Source.REQUEST_PRETENDED", {friends.size()}), nullptr,
            [=, this] { PretendNetwork::request(message, friends, data, title, owner, ended); },
            [=] { answerLater(owner, ended, Outcome::Cancelled); });
    }
    void share(const std::string &address, const std::string &name, Owner owner, Done done) override {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.POST_PRETENDED", {name}));
        PretendNetwork::share(address, name, std::move(owner), std::move(done));
    }
};

class ClipboardSheet : public ShareSheet {
public:
    // Only the text reaches the clipboard; the other two arguments are ignored.
    void share(const std::string &text, const std::string &, const std::string &) override {
        clipboard::put(text);
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SHARE_COPIED", {text}));
    }
};

} // namespace

void useDesktopServices() {
    Service<SocialNetwork>::use(std::make_unique<DesktopNetwork>());
    Service<ShareSheet>::use(std::make_unique<ClipboardSheet>());
}

void pretendWebPage(const std::string &address) {
    Service<HostPage>::get().where = address;
    Config::setDistributionPlatform(DistributionPlatform::FacebookCanvas);
    // The web build runs inside the network's own page, and takes a new player's name from there.
    SocialNetwork &network = Service<SocialNetwork>::get();
    // Set on the object now in use: installing another network afterwards would lose the login and
    // the answer below.
    network.allows = network.loggedIn = true;
    network.answers["/me?fields=name,first_name,last_name,email"] = {{"first_name", "Dusty"}, {"last_name", "Webb"}};
}
