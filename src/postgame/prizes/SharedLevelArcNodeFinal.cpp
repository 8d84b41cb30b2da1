#include "postgame/prizes/SharedLevelArcNodeFinal.h"

#include "core/contexts/Game.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/schedule/EventSync.h"
#include "postgame/payouts/PayoutHold.h"
#include "postgame/prizes/SharedLevelArcNode.h"
#include "server/commands/catalogue/GameCommands.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

REGISTER(SharedLevelArcNodeFinal, MonoStateMachine) {
    field("_levelText", &SharedLevelArcNodeFinal::_levelText).required();
    field("_promise", &SharedLevelArcNodeFinal::_promise).required();
    method("tapCollect", &SharedLevelArcNodeFinal::tapCollect);
    state<StateLoading>("StateLoading");
    state<StateNoGift>("StateNoGift");
    state<StateGift>("StateGift");
    state<StateCurrent>("StateCurrent");
    state<StateCollecting>("StateCollecting");
}

// The daily level at which the next unpaid group ends. Nothing without a tournament, or when all are paid.
static std::optional<int> endOfNextGroup() {
    const auto tournament = EventSync::Current(EventType::SoloTournament);
    const auto groups = TypeSelect::Select("level_groups");
    if (!tournament || !groups)
        return {};
    const auto personal = Game::Me()->personal();
    const int paid =
        personal->getInt("level_group_event") == tournament->id() ? personal->getInt("level_group_payout") : 0;
    int end = 0;
    for (const auto &group : *groups) {
        end += group->getInt("level_count");
        if (group->id() == paid + 1)
            return end;
    }
    return {};
}

void SharedLevelArcNodeFinal::started() {
    // After a claim the row comes late when somebody else holds the answers back too.
    listen(Game::Me()->personal()->onUpdate, [this](const auto &) {
        if (isIn<StateGift>())
            load();
    });
    SharedLevelArcNode::WhenLevelsBeginAnew(this, [this] { load(); });
    load();
}

void SharedLevelArcNodeFinal::load() {
    toState<StateLoading>();
    Game::Me()->dailyLevel([this](int level) { show(level); });
}

void SharedLevelArcNodeFinal::show(int dailyLevel) {
    const int lastLevel = SharedLevelArcNode::FirstLevelOfArc(dailyLevel) + SharedLevelArcNode::levelsOfArc - 1;
    _levelText->setText(std::to_string(lastLevel));
    const std::optional<int> end = endOfNextGroup();
    _promise->setActive(end && *end >= dailyLevel);
    if (!end || *end > dailyLevel)
        toState<StateNoGift>();
    else if (*end == dailyLevel)
        toState<StateCurrent>();
    else
        toState<StateGift>();
}

void SharedLevelArcNodeFinal::tapCollect() {
    if (!isIn<StateGift>())
        return;
    toState<StateCollecting>();
    // The answer's rows are applied before its callback runs, so the hold begins now.
    Server::GameLevelGroupClaim([self = Ref(this), hold = PayoutHold()](const ServerRequest::Ref &request) {
        if (!self || !request->succeeded()) {
            hold.release();
            if (self)
                self->load();
            return;
        }
        const auto message =
            ModalMessage::Make(LocalizationLoader::GetLocalized("Source.YOU_GOT_2"),
                               Helpers::GetMML(request->parsed()["paid"]), true, {}, "postgame/giftOpen");
        hold.until(*message);
        message->then(self.get(), [self] { self->load(); });
    });
}
