#include "tools/stage/players/Hand.h"

#include "engine/device/Screen.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/text/Text.h"
#include "engine/value/Convert.h"
#include "server/requests/ServerRequest.h"
#include "tests/support/Sight.h"
#include "tools/stage/Stage.h"
#include "ui/lists/MonoChicklet.h"
#include "ui/modals/Afterimage.h"

#include <algorithm>
#include <array>
#include <set>

using namespace engine;

namespace stage {

namespace {

constexpr double frame = Driver::frameLength;
constexpr std::array pauses{0.2, 0.3, 0.6, 1.0, 1.3}; // between two taps at one point; a payout leaves in 1.2
constexpr double reaction = 0.4;                      // whoever sees a change can't stop the finger sooner
constexpr double onItsWay = 0.3;                      // the finger, when something changes
constexpr float speck = 10;                           // pixels
constexpr double calm = 2;
constexpr double longestWatch = 6;
constexpr double betweenGlances = 0.1;
constexpr double untilSent = 2 * frame; // by the click, or in the frame after it

// The commands that spend something, or settle what the player can't take back.
bool isDeed(const std::string &command) {
    static const std::set<std::string, std::less<>> deeds{"AllianceCreate",
                                                          "AllianceInvite",
                                                          "AllianceInviteAccept",
                                                          "AllianceJoin",
                                                          "AllianceKick",
                                                          "AllianceLeave",
                                                          "AllianceSetRank",
                                                          "CardBackTrade",
                                                          "CardBackUnlock",
                                                          "ChanceDrop",
                                                          "ClubCollectionScrap",
                                                          "CollectionConvert",
                                                          "CollectionItemScrap",
                                                          "CommodityMarketBuy",
                                                          "CraftItem",
                                                          "CurrencyTopUp",
                                                          "CustomizationUnlock",
                                                          "FriendListAsk",
                                                          "FriendListCancelRequest",
                                                          "FriendListReply",
                                                          "FriendListBlock",
                                                          "FriendListUnblock",
                                                          "FriendListUnfriend",
                                                          "GamePowerupUse",
                                                          "GiftingSendAmount",
                                                          "GiftingSendRow",
                                                          "IAPInitiate",
                                                          "MessageCompose",
                                                          "MessageDelete",
                                                          "MessageReport",
                                                          "MissionsExchange",
                                                          "PocketBuy",
                                                          "PocketBuyAll",
                                                          "SalePackageBuy",
                                                          "ShopBuy",
                                                          "ShopIAPRedeem",
                                                          "TelegramSend",
                                                          "UserReport"};
    return deeds.contains(command);
}

std::string described(const ServerRequest &request) {
    std::string words = request.method();
    for (const auto &[key, value] : request.data())
        words += " " + key + "=" + value;
    return words;
}

std::string textsIn(const SceneObject &object) {
    std::string texts;
    sight::visit(object, [&](const SceneObject &part) {
        if (const auto *text = part.activeComponent<Text>())
            texts += (texts.empty() ? "" : " ") + text->text();
    });
    return texts;
}

std::string withoutNumbers(std::string text) {
    std::erase_if(text, [](char sign) { return sign >= '0' && sign <= '9'; });
    return text;
}

bool letsTapsThrough(const SceneObject &object) {
    for (const SceneObject *above = &object; above; above = above->rawParent())
        if (const auto *group = above->activeComponent<CanvasGroup>(); group && !group->blocksTaps())
            return true;
    return false;
}

// What looks as if it took taps while it flies or fades away, and doesn't. A speck is nothing to aim at.
const SceneObject *phantom(glm::vec2 point) {
    const SceneObject *found = nullptr;
    sight::visit([&](const SceneObject &object) {
        const bool isOne =
            object.activeComponent<Afterimage>() || (sight::handlesTaps(object) && letsTapsThrough(object));
        const Rect place = isOne ? sight::shownBounds(object) : Rect();
        if (place.width > speck && place.height > speck && place.contains(point) && sight::isSeen(object))
            found = &object;
    });
    return found;
}

Hand::Glance glance(const SceneObject &thing) {
    const auto cell = thing.componentAbove<MonoChicklet>();
    return {const_cast<SceneObject *>(&thing), sight::pathOf(thing),
            cell ? withoutNumbers(textsIn(cell->object())) : "", textsIn(thing)};
}

std::string described(const Hand::Glance &glance) {
    return glance.thing || !glance.path.empty() ? glance.path + " \"" + glance.label + "\"" : "nothing";
}

std::string inPercent(glm::vec2 point) {
    const glm::vec2 share = point / glm::vec2(Screen::size()) * 100.0f;
    return convert::decimals(share.x, 1) + "% " + convert::decimals(100 - share.y, 1) + "%";
}

} // namespace

Hand::Glance Hand::look(glm::vec2 point) {
    if (const SceneObject *const seen = phantom(point))
        return glance(*seen);
    for (const Ref<SceneObject> &hit : HitTest::all(point)) {
        const SceneObject *const thing = sight::receiver(*hit);
        if (thing && sight::isSeen(*thing))
            return glance(*thing);
        if (!thing && sight::paints(*hit)) // a shade that has faded away hides nothing
            return {};
    }
    return {};
}

Hand::Glance Hand::reach(glm::vec2 point) {
    const Ref<SceneObject> hit = HitTest::topmost(point);
    const SceneObject *const thing = hit ? sight::receiver(*hit) : nullptr;
    return thing ? glance(*thing) : Glance();
}

void Hand::tapAgain(glm::vec2 point, const Glance &aim) {
    const double pause = _stage.chance().pick(pauses);
    _pass(std::max(pause - reaction, 0.0));
    const Glance seen = pause > reaction ? look(point) : aim;
    _pass(std::min(pause, reaction));
    const Glance hit = reach(point);
    const std::string deeds = tap(point, "again, after " + convert::decimals(pause, 1) + " s,");
    const bool wasLeaving = aim.path.find("/afterimage") != std::string::npos; // nobody aims at that
    if (!wasLeaving && !hit.isSameThing(aim) && !hit.isSameThing(seen))
        complain(deeds, aim, hit);
}

void Hand::tapWhatChanges(const std::vector<glm::vec2> &points) {
    _pass(calm);
    std::vector<Glance> before;
    std::ranges::transform(points, std::back_inserter(before), look);
    for (double watched = 0; watched < longestWatch; watched += betweenGlances) {
        _pass(betweenGlances);
        for (std::size_t i = 0; i < points.size(); ++i)
            if (const Glance now = look(points[i]); now != before[i])
                return tapChanged(points[i], before[i], now);
    }
}

// Some had aimed at what was there, and others at what has come.
void Hand::tapChanged(glm::vec2 point, const Glance &before, const Glance &now) {
    _pass(onItsWay);
    const Glance hit = reach(point), seen = look(point);
    const std::string deeds = tap(point, "where something has changed,");
    if (before.thing && hit != before)
        complain(deeds, before, hit);
    else if (seen == now && hit != now)
        complain(deeds, now, hit);
}

// Says what it has cost.
std::string Hand::tap(glm::vec2 point, const std::string &why) {
    _note("tap " + why + " at " + inPercent(point));
    std::vector<std::shared_ptr<ServerRequest>> known(ServerRequest::Queue().begin(), ServerRequest::Queue().end());
    std::string deeds;
    const auto pass = [&](double seconds) {
        for (; seconds > 0; seconds -= frame) {
            _pass(frame);
            for (const auto &request : ServerRequest::Queue())
                if (std::ranges::find(known, request) == known.end()) {
                    known.push_back(request);
                    if (isDeed(request->method()))
                        deeds += (deeds.empty() ? "" : ", ") + described(*request);
                }
        }
    };
    Input::pointerPressed(0, point);
    pass(frame);
    const bool isHeard = Input::isAboutToClick(0); // else a purchase goes on for which the player has just topped up
    Input::pointerReleased(0, point);
    pass(untilSent);
    return isHeard ? deeds : "";
}

void Hand::complain(const std::string &deeds, const Glance &aim, const Glance &hit) {
    // A shade or a card on the table sells nothing: there a purchase goes on for which the player has just topped up.
    // And where nothing was hit, something converts by itself.
    const auto isHit = [&](std::string_view name) { return hit.path.ends_with(name); };
    if (!deeds.empty() && !hit.path.empty() && !isHit("/payoutShade") && !isHit("/shade") && !isHit("/sharedPlayCard"))
        _stage.complaints().add("a tap that was meant for " + described(aim) + " hit " + described(hit) +
                                ", and sent " + deeds);
}

} // namespace stage
