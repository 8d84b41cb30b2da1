/*
 * Fills a long list of riders once at the start, and a list of letters each time it is fetched. A
 * fetch runs from tapFetch through the loader's load to a delay that plays the server, and ends in
 * deliver, which reports failure or hands over letters as the controls say. tapDig changes the
 * player's currency rows directly, without any request.
 */
#include "dev/ListsPage.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "ui/controls/PlusMinusControl.h"
#include "ui/controls/ToggleStateButton.h"
#include "ui/controls/ToggleStateGroup.h"
#include "ui/lists/ListLoader.h"
#include "ui/lists/MonoTray.h"
#include "ui/lists/TrayButton.h"

using namespace engine;

REGISTER(ListsPage, MonoStateMachine) {
    field("_riders", &ListsPage::_riders).required();
    field("_letters", &ListsPage::_letters).required();
    field("_answer", &ListsPage::_answer).required();
    field("_slow", &ListsPage::_slow).required();
    field("_headed", &ListsPage::_headed).required();
    field("_howMany", &ListsPage::_howMany).required();
    method("tapDig", &ListsPage::tapDig);
    method("tapFindMe", &ListsPage::tapFindMe);
    method("tapFetch", &ListsPage::tapFetch);
    state<StateSaddlebag>("StateSaddlebag");
    state<StateRollCall>("StateRollCall");
    state<StatePost>("StatePost");
    state<StateSights>("StateSights");
}

namespace {

constexpr int riderCount = 1000;
// A place counted from 1, as shown in the list.
constexpr int myPlace = 24;
constexpr std::array nicknames{"Dusty", "Lucky", "Sleepy", "Two-Step", "Whistling", "Cactus", "Lonesome"};
constexpr std::array names{"Rosa",    "Pete",       "Hank", "Mabel", "Otis", "June",
                           "Wendell", "Clementine", "Gus",  "Ida",   "Bo"};
constexpr std::array subjects{"Your horse is in my kitchen", "Cards on Friday?", "About that hat you borrowed",
                              "The bull sends his regards", "Found: one boot, left"};

// Both lists are walked at once; as 7 and 11 share no divisor, 77 names come before one repeats. 0
// gives Dusty Rosa, 1 Lucky Pete. The number must not be negative.
std::string riderName(int number) {
    return std::string(nicknames[std::size_t(number) % nicknames.size()]) + " " +
           names[std::size_t(number) % names.size()];
}

} // namespace

void ListsPage::started() {
    MonoTray::DataSources riders;
    // The score falls by 137 with each place, from 137000 for the first to 137 for the last, so it
    // agrees with the order.
    for (int place = 1; place <= riderCount; ++place)
        riders.push_back(ValueMap{{"place", place},
                                  {"name", place == myPlace ? "You" : riderName(place)},
                                  {"back", place % 3 == 0 ? "cards/backLeather" : "cards/backRope"},
                                  {"score", 137 * (riderCount + 1 - place)},
                                  {"isMe", place == myPlace}});
    _riders->fillWith(riders);

    const Ref<MonoTray> letters = _letters->object().component<MonoTray>();
    // Set up before the first fetch, so that its letters are heard of too. A tapped letter is
    // taken out of the tray before it is destroyed; an entry without a TrayButton is left alone.
    listen(letters->OnAdd, [letters](const Object &letter) {
        if (const auto button = letter->component<TrayButton>())
            button->listen(button->click, [letters, letter] {
                letters->remove(letter);
                letter->destroy();
            });
    });
    tapFetch();
}

// As if the server had said so; the next start forgets it.
void ListsPage::tapDig() {
    const auto owned = Game::Me()->getRowSet("currencies");
    if (const auto coins = owned->get({int(Currency::Coins)}))
        coins->set("amount", coins->getInt("amount") + 5);
    // One tap gives just one new currency: the first in the table that the player has no row for
    // or none left of. Id 4 would get 12. The row is tested before its amount is read.
    for (const auto &currency : TypeSelect::Select("currencies")->rows())
        if (const int id = currency->id(); !owned->get({id}) || owned->get({id})->getInt("amount") == 0)
            return owned->update({{"key", id}}, {{"type", id}, {"amount", 3 * id}});
}

void ListsPage::tapFindMe() {
    // The list counts from 0, so place 24 is entry 23.
    _riders->scrollToChicklet(myPlace - 1);
}

void ListsPage::tapFetch() {
    _letters->load([this] {
        // A new fetch drops the answer still under way, so only the latest one is delivered.
        _coach.cancel();
        _coach = after(_slow->toggleState() ? 4 : 0.6f, this, [this] { deliver(); });
    });
}

void ListsPage::deliver() {
    // The controls are read when the answer arrives, not when it was asked for, so they can still
    // be changed during the wait.
    if (_answer->current() && _answer->current()->object().name() == "getLost")
        return _letters->failed();
    MonoTray::DataSources letters;
    // The header comes only with letters below it; with none, the tray is filled with an empty
    // list.
    if (_headed->toggleState() && _howMany->value() > 0)
        letters.push_back(ValueMap{{"_prefab", "chicklet/chickletHeader"}, {"title", "Today"}});
    for (int number = 0; number < _howMany->value(); ++number)
        letters.push_back(
            ValueMap{{"name", riderName(number)}, {"subject", subjects[std::size_t(number) % subjects.size()]}});
    _letters->loaded().fillWith(letters);
}
