#include "social/gifts/ModalFacebookGifts.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "core/creation/PlayerPicture.h"
#include "core/states/WhileIn.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "server/commands/catalogue/SocialCommands.h"
#include "social/gifts/ChickletFacebookGifts.h"
#include "social/gifts/FacebookGiftCounter.h"
#include "social/network/AppRequest.h"
#include "social/network/ModalFacebookFriendSelect.h"
#include "social/network/SocialGraph.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalConfirm.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"

#include <algorithm>
#include <ctime>

using namespace engine;

namespace {

Static<Event<>> giftsSent;

// Of a date such as "2027-03-01T12:00:00+0000"; 0 when it is none.
double momentOf(const std::string &date) {
    std::tm parts{};
    if (!strptime(date.c_str(), "%Y-%m-%dT%H:%M:%S%z", &parts))
        return 0;
    const long ahead = parts.tm_gmtoff; // timegm clears it
    return double(timegm(&parts) - ahead);
}

bool isFreshGift(const Value &request) {
    constexpr double week = 7 * 86400;
    return request["data"].text() == ModalFacebookGifts::GiftData && request["from"].isMap() &&
           Time::utc() - momentOf(request["created_time"].text()) < week;
}

ValueMap rowOf(const Value &gift) {
    const std::string sender = convert::toText(gift["from"]["id"]);
    return {{"text", LocalizationLoader::GetLocalized("Source.SENT_YOU_GIFT", {gift["from"]["name"]})},
            {"picture", Helpers::FacebookProfilePic(sender)},
            {"id", gift["id"]},
            {"sender_facebook_id", sender}};
}

} // namespace

struct ModalFacebookGifts::StateLoading : ParentState<ModalFacebookGifts> {
    void enter(const ValueMap &) override {
        _m->_tray->setFilling(true);
        const auto badge = Scene::first<FacebookGiftCounter>();
        FacebookGiftCounter::Show(*_m->_counter, *_m->_counterText, badge ? badge->lastCount() : 0);
        SocialGraph::get(SocialGraph::Requests, whileIn(*this, [this](const ValueMap &answer) { sort(answer); }));
        ServerBase::FacebookGiftExclude(whileIn(*this, [this](const ServerRequest::Ref &request) {
            _m->takeExcludes(request->parsed());
            endPart();
        }));
    }

    void sort(const ValueMap &requests) {
        for (const Value &request : requests["data"].list())
            if (isFreshGift(request))
                _gifts.add(rowOf(request));
            else
                SocialGraph::remove(convert::toText(request["id"]));
        endPart();
    }

    // No gift can be opened before it is known who may get one back.
    void endPart() {
        if (--_openParts == 0)
            toState<StateReady>({{"gifts", _gifts}});
    }

    int _openParts = 2;
    ValueList _gifts;
};

struct ModalFacebookGifts::StateReady : ParentState<ModalFacebookGifts> {
    void enter(const ValueMap &parameters) override {
        const ValueList gifts = parameters["gifts"].list();
        _m->_tray->fillWith(gifts);
        _m->_tray->setFilling(false);
        _m->_acceptAllbutton->setActive(!gifts.empty());
        if (_m->_openFriendSelectToo)
            _m->tapAsk();
    }
};

REGISTER(ModalFacebookGifts, StackableModal) {
    field("_counter", &ModalFacebookGifts::_counter).required();
    field("_counterText", &ModalFacebookGifts::_counterText).required();
    field("_acceptAllbutton", &ModalFacebookGifts::_acceptAllbutton).required();
    field("_tray", &ModalFacebookGifts::_tray).required();
    method("Make", &ModalFacebookGifts::Make);
    method("tapAsk", &ModalFacebookGifts::tapAsk);
    method("tapAcceptAll", &ModalFacebookGifts::tapAcceptAll);
    state<StateLoading>("StateLoading");
    state<StateReady>("StateReady");
}

bool ModalFacebookGifts::GiftsEnabled() {
    return Helpers::settingInt("fb_gifts", 1) == 1;
}

Event<> &ModalFacebookGifts::OnGiftsSent() {
    return *giftsSent;
}

void ModalFacebookGifts::HasPendingGift(const std::function<void(bool)> &callback) {
    if (!PublishingEngine::AuthenticationFacebook::Connected())
        return callback(false);
    SocialGraph::get(SocialGraph::Requests, [callback](const ValueMap &answer) {
        const ValueList requests = answer["data"].list();
        callback(std::ranges::any_of(requests, isFreshGift));
    });
}

Ref<ModalFacebookGifts> ModalFacebookGifts::Make(bool openFriendSelectToo) {
    if (!GiftsEnabled()) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.GIFTS_NOT_AVAILABLE"));
        return nullptr;
    }
    if (!PublishingEngine::AuthenticationFacebook::Connected()) {
        ModalConfirm::Make(LocalizationLoader::GetLocalized("Source.REQUIRES_FACEBOOK"), nullptr,
                           [] { PublishingEngine::FacebookConnect("contextWelcome", nullptr); });
        return nullptr;
    }
    const auto modal = open<ModalFacebookGifts>("modal/modalFacebookGifts");
    modal->_openFriendSelectToo = openFriendSelectToo;
    modal->_acceptAllbutton->setActive(false);
    modal->toState<StateLoading>();
    return modal;
}

void ModalFacebookGifts::takeExcludes(const Value &answer) {
    _excludes.clear();
    for (const Value &id : answer["who"].list())
        _excludes.push_back(convert::toText(id));
}

void ModalFacebookGifts::tapAcceptAll() {
    _acceptAllbutton->setActive(false);
    const auto rows = object().componentsBelow<ChickletFacebookGifts>();
    _acceptIndex = 0;
    for (const auto &row : rows)
        row->tapAccept([self = Ref(this), resume = interactabilityPause()] {
            if (!self)
                return;
            self->_tray->scrollToChicklet(self->_acceptIndex++, MonoTray::PlacementType::Top, nullptr, true, 1);
            resume();
        });
}

void ModalFacebookGifts::tapAsk() {
    _counter->setActive(false);
    ServerBase::FacebookGiftExclude(Asking::successOrMessage(*this, [this](const ServerRequest::Ref &request) {
        takeExcludes(request->parsed());
        const auto chosen = [self = Ref(this)](const Ids &who) {
            if (self)
                self->send(who);
        };
        ModalFacebookFriendSelect::Make(chosen, FacebookFriendsList::ListType::All, _excludes);
    }));
}

void ModalFacebookGifts::addIdToGiftReturn(const std::string &facebookId) {
    if (!std::ranges::count(_acceptedGiftsIds, facebookId) && !std::ranges::count(_excludes, facebookId))
        _acceptedGiftsIds.push_back(facebookId);
}

void ModalFacebookGifts::close() {
    Ids who = std::exchange(_acceptedGiftsIds, {});
    std::erase_if(who, [this](const std::string &id) { return std::ranges::count(_excludes, id) > 0; });
    send(std::move(who));
    StackableModal::close();
}

// The screen may be gone before the last answer comes.
void ModalFacebookGifts::send(Ids who) {
    const auto hasFailed = std::make_shared<bool>(false);
    AppRequest gift;
    gift.message = LocalizationLoader::GetLocalized("Source.GIFT_ASK", {Config::AppName});
    gift.data = GiftData;
    gift.onChunkSent = [self = Ref(this)](const Ids &chunk) {
        ServerBase::FacebookGiftSent(chunk, nullptr);
        if (self)
            self->wereSent(chunk);
    };
    gift.onChunkFailed = [hasFailed] { *hasFailed = true; };
    gift.onEnd = [hasFailed](int sent) {
        if (sent > 0) {
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.GIFT_REQUESTS_SENT", {sent}));
            giftsSent->raise();
        } else if (*hasFailed) {
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.SOMETHING_WENT_WRONG"));
        }
    };
    gift.sendTo(std::move(who));
}

void ModalFacebookGifts::wereSent(const Ids &chunk) {
    for (const std::string &id : chunk) {
        _excludes.push_back(id);
        std::erase(_acceptedGiftsIds, id);
    }
}
