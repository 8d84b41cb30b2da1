/*
 * Shows one day of the calendar and answers taps according to its state. Each state sets the look
 * on entry; the one for the next day also counts down and turns active by itself when the time is
 * up. A successful collection shows the reward, moves the day to collected, logs it and raises
 * onTapped.
 */
#include "events/seasonal/ChickletAdventItem.h"

#include "core/reporting/BigData.h"
#include "core/time/ServerTime.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/draw/Image.h"
#include "engine/draw/Material.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "events/seasonal/SeasonProgress.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/requests/ServerRequest.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

struct ChickletAdventItem::StateActive : ParentState<ChickletAdventItem> {
    void enter(const ValueMap &) override { _m->setLook(true, true); }
};

struct ChickletAdventItem::StateCollected : ParentState<ChickletAdventItem> {
    void enter(const ValueMap &) override { _m->setLook(false, true); }
};

struct ChickletAdventItem::StateUpcoming : ParentState<ChickletAdventItem> {
    void enter(const ValueMap &) override { _m->setLook(false, false); }
};

// Tomorrow's, once today's has come.
struct ChickletAdventItem::StateNext : ParentState<ChickletAdventItem> {
    void enter(const ValueMap &) override {
        _m->setLook(false, false);
        // Without a claim time the former _next stays.
        _m->_next = SeasonProgress(_m->_groupId).nextClaimTime().value_or(_m->_next);
    }

    void onFrame() override {
        // Several frames can fall in one second, so the text is set only when the number changes.
        // _shown starts at 0, which no positive remainder equals, so the first countdown frame
        // writes it.
        const int remaining = _m->_next - ServerTime::Now();
        if (remaining <= 0)
            toState<StateActive>();
        else if (std::exchange(_shown, remaining) != remaining)
            _m->_timeToGo->setText(Helpers::TimeToHuman(remaining, 3, true));
    }

    int _shown = 0;
};

REGISTER(ChickletAdventItem, MonoChicklet) {
    field("_titleText", &ChickletAdventItem::_titleText).required();
    field("_item", &ChickletAdventItem::_item).required();
    field("_background", &ChickletAdventItem::_background).required();
    // Not required: if unset, setLook hands over null for closed days just as for open ones.
    field("_grayscaleMat", &ChickletAdventItem::_grayscaleMat);
    field("_timeToGo", &ChickletAdventItem::_timeToGo).required();
    field("_groupId", &ChickletAdventItem::_groupId);
    method("tapChicklet", &ChickletAdventItem::tapChicklet);
    method("tapCollectButton", &ChickletAdventItem::tapCollectButton);
    state<StateActive>("StateActive");
    state<StateCollected>("StateCollected");
    state<StateUpcoming>("StateUpcoming");
    state<StateNext>("StateNext");
}

void ChickletAdventItem::setName(const std::string &month, int day) {
    const std::string title = LocalizationLoader::GetLocalized("Source.ADVENT_DAY", {month, day});
    _titleText->setText(title);
    // afterCollect logs this name, so the log entry carries the localised title.
    object().setName(title);
}

void ChickletAdventItem::setImage(const Ref<Sprite> &sprite) {
    _item->setSprite(sprite);
}

// The active day and collected ones count as open; the others get the grayscale material.
void ChickletAdventItem::setLook(bool isToday, bool isOpen) {
    _titleText->setColour(Colour::rgb(isToday ? 0xA6E57A : 0xFFFFFF));
    _item->setMaterial(isOpen ? nullptr : _grayscaleMat);
    _background->setMaterial(isOpen ? nullptr : _grayscaleMat);
}

// A tap on the active day does nothing here; a day in StateNext is answered like an upcoming one.
void ChickletAdventItem::tapChicklet() {
    if (isIn<StateCollected>())
        tapCollectedState();
    else if (!isIn<StateActive>())
        tapUpcomingState();
}

void ChickletAdventItem::tapCollectedState() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ADVENT_ITEM_COLLECTED"));
}

void ChickletAdventItem::tapUpcomingState() {
    ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ADVENT_ITEM_UPCOMING", {_titleText->text()}));
}

void ChickletAdventItem::afterCollect(const ServerRequest &request) {
    // The state stays and onTapped isn't raised, so the day isn't taken for collected.
    if (!request.succeeded()) {
        ModalMessage::Make(LocalizationLoader::GetLocalized("Source.ADVENT_ITEM_FAILED"));
        return;
    }
    // A reward id without a row only skips the dialog; the day still becomes collected.
    if (const auto drop = TypeSelect::Select("chance_drops", request.parsed()["reward_id"]))
        ModalItemReceived::Make(drop->getMML("payout"));
    toState<StateCollected>();
    Helpers::BigDataLog(BigData::Log_type::Client, "EventInteract", object().name());
    // Last, so that listeners find the day already collected.
    onTapped.raise();
}
