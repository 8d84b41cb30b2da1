/*
 * Fills one entry of the level list from its row. process picks the entry's state from the row's
 * status, sets the texts in the data that it passes on, and has showCards lay out the first round
 * from the "layout" JSON. The id and callback that it stores are what tapSave uses later, so a tap
 * means something only after process has run.
 */
#include "editor/levels/ChickletSavedLevel.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "engine/text/Translations.h"
#include "engine/value/Json.h"
#include "ui/binding/TieInDataSource.h"

using namespace engine;

REGISTER(ChickletSavedLevel, MonoChicklet) {
    field("_table", &ChickletSavedLevel::_table).required();
    field("_faceUp", &ChickletSavedLevel::_faceUp).required();
    field("_faceDown", &ChickletSavedLevel::_faceDown).required();
    method("tapSave", &ChickletSavedLevel::tapSave);
    state<StateActive>("StateActive");
    state<StateBuilding>("StateBuilding");
    state<StatePending>("StatePending");
    state<StateDescheduled>("StateDescheduled");
    state<StateFiller>("StateFiller");
}

TieInDataSource ChickletSavedLevel::process(TieInDataSource data) {
    const auto level = data.get<std::shared_ptr<TypeRow>>("row");
    _id = level->id();
    _callback = data.getObject("callback");
    const std::string id = std::to_string(_id), status = level->getString("status"),
                      tutorial = level->getString("tutorial");
    object().setName("level" + id);
    data.set("levelName", tutorial.empty() ? id : Translations::words("Source.LEVELS_TUTORIAL", {id, tutorial}));

    if (status == "Approved") {
        toState<StateActive>();
    } else if (status == "Pending" || status == "Filler" || status == "Descheduled") {
        // The status becomes part of a state's name, so these three words must match the names
        // registered above: "Pending" enters "StatePending".
        toStateByName("State" + status);
    } else if (const int forced = isForcedLevel(); forced > 0) {
        // Replaces the name set above, so a forced level shows its place even if it has a
        // tutorial.
        data.set("levelName", Translations::words("Source.LEVELS_FORCED", {id, forced}));
        toState<StateActive>();
    } else {
        toState<StateBuilding>();
    }

    // Only the first round is drawn; the text for the number of rounds stays empty unless there
    // are at least two.
    const ValueList rounds = json::decode(level->getString("layout"))["rounds"].list();
    data.set("rounds", rounds.size() > 1 ? Translations::words("Source.LEVELS_ROUNDS", {rounds.size()}) : "");
    showCards(rounds[0].list());
    return data;
}

int ChickletSavedLevel::isForcedLevel() const {
    const std::vector<int> forced = Helpers::settingListInt(SettingId::ForcedLevels);
    const auto place = std::ranges::find(forced, _id);
    return place == forced.end() ? 0 : int(place - forced.begin());
}

void ChickletSavedLevel::showCards(const ValueList &round) {
    // The round is const, so a copy is sorted. Views are made from the lowest z to the highest,
    // and cards with equal z keep their order in the layout.
    std::vector<Value> cards(round.begin(), round.end());
    std::ranges::stable_sort(cards, {}, [](const Value &card) { return card["z"].integer(); });
    for (const Value &card : cards) {
        const Object view = (card["face_down"].integer() == 1 ? _faceDown : _faceUp)->make(_table);
        view->transform().setAnchoredPosition({card["x"].number(), card["y"].number()});
        view->transform().setAngle(float(card["rot"].number()));
    }
}

void ChickletSavedLevel::tapSave() {
    // An entry whose data brought no callback ignores the tap.
    if (const Value::Callback &callback = _callback.callback())
        callback(_id);
}
