#pragma once

#include "ui/modals/StackableModal.h"

namespace engine {
class Text;
}
class MonoTray;

// The gifts that friends on the social network have sent in the last week, and the way to send some. Whoever's gift the
// player has opened gets one back when the screen closes. All other requests on the network are deleted.
class ModalFacebookGifts : public StackableModal {
    REGISTERED;

public:
    static constexpr const char *GiftData = R"({"type":"gift"})"; // what makes a request a gift

    static bool GiftsEnabled();
    static void HasPendingGift(const std::function<void(bool)> &callback);
    // Null while gifts are off or the player isn't signed in to the network; the player is then told so.
    static engine::Ref<ModalFacebookGifts> Make(bool openFriendSelectToo);
    static engine::Event<> &OnGiftsSent();

    void tapAsk();
    void tapAcceptAll();
    void addIdToGiftReturn(const std::string &facebookId);
    void close() override;

private:
    using Ids = std::vector<std::string>;
    struct StateLoading;
    struct StateReady;

    void takeExcludes(const engine::Value &answer);
    void send(Ids who);
    void wereSent(const Ids &chunk);

    Object _counter; // how many friends can still be sent a gift
    engine::Ref<engine::Text> _counterText;
    Object _acceptAllbutton;
    engine::Ref<MonoTray> _tray;

    Ids _excludes;         // who can't be sent a gift now
    Ids _acceptedGiftsIds; // who gets one back
    bool _openFriendSelectToo = false;
    int _acceptIndex = 0; // the rows that "accept all" has finished
};
