/*
 * Keeps count of what a resident meets and earns, and prints it as two tables and a line about his
 * games. look() compares the names on the screen with those of its last call and hands the new
 * ones to meet(), which stamps them with the day set by beginDay(). beginGame() subscribes to the
 * score and endGame() ends that subscription before it adds up the game, so the two belong in
 * pairs.
 */
#include "tools/stage/players/resident/Tally.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "social/friends/SharedToast.h"
#include "ui/modals/MonoModal.h"

#include <algorithm>
#include <cstdio>
#include <vector>

using namespace engine;

namespace stage {

namespace {

// "toast: sent you a friend request.", whoever sent it.
std::string wordsOf(const SharedToast &toast) {
    const auto text = toast.object().componentBelow<Text>();
    std::string words = text ? text->text() : "";
    // The name is compared with a space after it, so "Ann" doesn't match a toast about "Anna".
    // "Ann sent you a gift" becomes "toast: sent you a gift", and toasts from different neighbours
    // count as one.
    for (const auto &neighbour : *TypeSelect::Select("neighbours"))
        if (const std::string name = neighbour->getString("name") + " "; words.starts_with(name))
            return "toast: " + words.substr(name.size());
    return "toast: " + words;
}

// Rounds to the nearest whole: 2 of 3 gives 67. Without any points to divide by it gives 0.
int percent(double part, double whole) {
    return whole > 0 ? int(100 * part / whole + 0.5) : 0;
}

} // namespace

void Tally::look() {
    std::set<std::string> present;
    for (const auto &dialog : Scene::all<MonoModal>())
        present.insert(std::string(dialog->object().name()));
    for (const auto &toast : Scene::all<SharedToast>())
        present.insert(wordsOf(*toast));
    // What stays on the screen counts once, and so do two of the same name seen together. What has
    // gone for at least one call and comes back counts again.
    for (const std::string &what : present)
        if (!_present.contains(what))
            meet(what);
    _present = std::move(present);
}

void Tally::meet(const std::string &what) {
    // An entry that exists already keeps its first day, as try_emplace leaves it alone. Meeting
    // something twice in a day raises the times by two but the days by one.
    Meeting &meeting = _meetings.try_emplace(what, Meeting{.firstDay = _day, .days = {}}).first->second;
    ++meeting.times;
    meeting.days.insert(_day);
}

// What a play brings beyond the card's own points comes from the streak; what comes when the table is clear, from the
// cards left in the deck and from the shooting gallery.
void Tally::beginGame(const PlayState &game) {
    const auto level = TypeSelect::Select("player_levels", Game::Me()->level());
    const int ofCard = level ? level->getInt("xp_per_card") : 0;
    // The event brings the whole score, so the gain is the difference from the last one. With 100
    // for the card, a rise from 0 to 150 books 50 for the streak; undoing it gives -150 + 100 =
    // -50, which cancels that.
    const auto follow = [this, &game, ofCard, last = 0](int score) mutable {
        const int gain = score - std::exchange(last, score);
        if (game.isDecided())
            _games.afterTheTable += gain;
        else
            _games.ofStreaks += gain > 0 ? gain - ofCard : gain + ofCard; // an undo takes both back
    };
    // The handler holds a reference to the game, so this subscription must end before the game
    // does.
    _points = Game::Context<ScoreManager>()->onScoreUpdated.add(nobody, follow);
}

void Tally::endGame(const PlayState &game) {
    _points.end();
    const auto streaks = Game::Context<StreakManager>();
    ++_games.all;
    _games.won += game.won();
    _games.points += Game::Context<ScoreManager>()->score();
    _games.sumOfStreaks += streaks->longestStreak();
    _games.longestStreak = std::max(_games.longestStreak, streaks->longestStreak());
    // These two are neither dialogs nor toasts, so look() can't find them and they are counted
    // here.
    if (streaks->streakTwoReached())
        meet("a stampede");
    if (game.won() && Game::Context<PowerupManager>()->quickDrawBonus())
        meet("the shooting gallery");
}

void Tally::endDay() {
    for (const auto &own : *Game::Me()->getRowSet("missions"))
        if (const auto type = TypeSelect::Select("missions", own->getInt("type")); type && own->getInt("active") > 0) {
            // Counted anew each day: a mission that is active on three days is offered three
            // times, and done on each of them at whose end it is claimed.
            Mission &mission = _missions[type->getString("name")];
            ++mission.offered;
            mission.done += own->getInt("claimed") > 0;
        }
}

void Tally::print() const {
    std::vector<std::pair<std::string, Meeting>> met(_meetings.begin(), _meetings.end());
    // The map is in order of name, and the stable sort keeps that order among things first met on
    // the same day.
    std::ranges::stable_sort(met, {}, [](const auto &each) { return each.second.firstDay; });
    std::printf("since day  days times met\n");
    for (const auto &[what, meeting] : met)
        std::printf("%9d %5zu %5d %s\n", meeting.firstDay, meeting.days.size(), meeting.times, what.c_str());
    std::printf("offered  done mission\n");
    for (const auto &[name, mission] : _missions)
        std::printf("%7d %5d %s\n", mission.offered, mission.done, name.c_str());
    const auto best = (*Game::Me())["stats"]->get({"win_streak_best"});
    // With no game counted, the averages divide by 1 and come out as 0.
    std::printf("%d of %d games won, %d in a row; longest streak %d, on average %.1f; %.0f points a game, %d%% of them "
                "from streaks, %d%% after the table\n",
                _games.won, _games.all, best ? best->getInt("c") : 0, _games.longestStreak,
                double(_games.sumOfStreaks) / std::max(_games.all, 1), _games.points / std::max(_games.all, 1),
                percent(_games.ofStreaks, _games.points), percent(_games.afterTheTable, _games.points));
}

} // namespace stage
