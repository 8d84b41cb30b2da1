/*
 * Collects what a new club needs, sends it with the price that was shown, and hands a success to
 * ChickletAllianceSearch::Welcome. onMake prepares the price, the length limits and the first
 * rule. From then on tapCreate guards the request with _pressedCreate, and tryAgain is the one way
 * back to a usable form, both after a refusal and when the payment is called off.
 */
#include "clubs/joining/ModalAllianceCreate.h"

#include "clubs/joining/ChickletAllianceSearch.h"
#include "clubs/joining/ModalAllianceJoinRules.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "core/values/Conversion.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/object/Register.h"
#include "engine/text/InputField.h"
#include "engine/value/Unicode.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

REGISTER(ModalAllianceCreate, StackableModal) {
    field("_name", &ModalAllianceCreate::_name).required();
    field("_description", &ModalAllianceCreate::_description).required();
    field("_toggles", &ModalAllianceCreate::_toggles);
    field("_costDisplay", &ModalAllianceCreate::_costDisplay).required();
    method("toggle0", &ModalAllianceCreate::toggle0);
    method("toggle1", &ModalAllianceCreate::toggle1);
    method("toggle2", &ModalAllianceCreate::toggle2);
    method("tapCreate", &ModalAllianceCreate::tapCreate);
}

namespace {

std::string wordsOfRefusal(const ServerRequest &answer) {
    // Name and cooldown have words of their own; any other code is left to PriceCheck.
    const int code = Helpers::ToInt32(answer.parsed()["code"]);
    if (code != AnswerCode::ClubTooEarly)
        return LocalizationLoader::GetLocalized(code == AnswerCode::ClubNameTaken     ? "Source.NAME_TAKEN"
                                                : code == AnswerCode::ClubNameRefused ? "Source.FILTERED_NAME_WARNING"
                                                                                      : PriceCheck::refusalKey(answer));
    // With the last club founded at 1000, a cooldown of 600 and the time now 1450, the wait is 150
    // seconds. If the clocks disagree and the result is 0 or less, it is raised to 1, so the
    // message never names a negative time.
    const int allowedAt =
        Game::Me()->personal()->getInt("alliance_last_created") + Helpers::settingInt("alliance_creation_cooldown");
    const int wait = std::max(1, allowedAt - int(ServerTime::Now()));
    return LocalizationLoader::GetLocalized("alliance_create_cooldown", {Helpers::TimeToHuman(wait, 2, true)});
}

} // namespace

Ref<StackableModal> ModalAllianceCreate::Make() {
    return open<ModalAllianceCreate>("modal/modalAllianceCreate");
}

void ModalAllianceCreate::onMake() {
    showCost();
    _name->setCharacterLimit(Helpers::settingInt("alliance_name_max"));
    _description->setCharacterLimit(Helpers::settingInt("alliance_desc_public_max"));
    toggle(0, true);
}

void ModalAllianceCreate::showCost() {
    // Kept as well as shown, because tapCreate passes the same price on with the request.
    _cost = Helpers::settingMML("alliance_create_cost_ml");
    _costDisplay->show(_cost);
}

void ModalAllianceCreate::toggle(int rule, bool isOn) {
    // Switching a toggle off doesn't change the rule. ShowRule then switches the chosen one on
    // again, so one rule stays selected.
    if (isOn)
        _joinRules = rule;
    ModalAllianceJoinRules::ShowRule(_toggles, _joinRules);
}

void ModalAllianceCreate::tapCreate() {
    if (_pressedCreate)
        return;
    const int shortest = Helpers::settingInt("alliance_name_min"), longest = Helpers::settingInt("alliance_name_max");
    // The field's limit only stops long names, so the shortest length has to be checked here. This
    // comes before the button is marked as spent, and the player can correct the name and tap
    // again.
    if (const auto length = int(unicode::length(_name->text())); length < shortest || length > longest) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.NAME_LENGTH", {shortest, longest}));
        return;
    }
    _pressedCreate = true;
    // The button stays spent until the club's screen takes this one's place.
    const auto tryAgain = [screen = Ref(this)] {
        if (!screen)
            return;
        screen->_pressedCreate = false;
        // The price is read again, as the settings may hold another one by now.
        screen->showCost();
    };
    const auto afterCreate = [tryAgain](const ServerRequest::Ref &request) {
        // A player who has a club by now is welcomed even if this request failed, since there is
        // nothing left to try again.
        if (request->succeeded() || Game::Me()->alliance())
            return ChickletAllianceSearch::Welcome();
        tryAgain();
        ModalMessage::Make(wordsOfRefusal(*request));
    };
    ServerBase::AllianceCreate(_name->text(), _joinRules, "", _description->text(), afterCreate, true, tryAgain, _cost);
}
