#pragma once

#include "engine/object/Ref.h"
#include "tools/stage/players/resident/Diary.h"
#include "tools/stage/players/resident/Tally.h"

#include <glm/vec2.hpp>
#include <string>
#include <string_view>

class Driver;
class MonoModal;

namespace stage {

class Stage;

// How much somebody plays.
struct Habit {
    std::string_view name;
    int daysBetween; // 1 plays daily
    int visits;      // on such a day
    int games;       // in all of them
    bool closesGame; // between the visits; else the device only sleeps
    bool shops = true;
    bool savesPocketCards = true; // for a bad day; else he plays each as soon as it is worth a few cards
};

// Throws a Failure if there is none.
const Habit &habitNamed(const std::string &name);

// A new player who lives in the town for some days and never pays, for the line `live`. He acts by taps on what a
// player sees: plays his games, claims what is offered, joins a club, and does what tutorials ask. He throws a Failure
// when the lobby doesn't come to rest, when the game logs an error, or when its rows and the server's differ in the
// evening.
class Resident {
public:
    Resident(Stage &stage, const Habit &habit) : _stage(stage), _habit(habit) {}

    // Prints his diary.
    void live(int days);

private:
    void spendDay(int day);
    void sleepUntil(double utc);
    void visit(int games);
    void lookAround();

    // Answers whatever opens, until the lobby lies still or a table is open.
    void settleIn();
    bool answer();
    void note(const engine::Ref<MonoModal> &dialog);
    bool isCalm() const;

    void playGame(bool playsOn);
    void goToTable();
    bool shootAtTargets();

    // --- Errands (ResidentErrands.cpp): each looks whether there is something to do, and comes back to the lobby ---

    void runErrands();
    void collectPrizes();
    // Where the sign is seen, goes that way and takes all there is. The source is for the diary.
    void takeOnPage(std::string_view sign, std::string_view way, std::string_view takes, const std::string &source);
    void takeAll(std::string_view path);
    void takeInHand(); // what a dialog hands over
    void askForPuzzlePieces();
    void claimAtEvents();
    void claimAchievements();
    void seeTheClub();
    void joinClub();
    void goShopping();
    void buyCardBacks();
    bool buy(int item, int currency, int kept);

    static bool sees(std::string_view path);
    void tap(glm::vec2 point);
    bool tapIfSeen(std::string_view path);
    Driver &driver();

    Stage &_stage;
    const Habit &_habit;
    Diary _diary;
    Tally _tally;
    bool _isSettlingIn = false;
    engine::Ref<MonoModal> _answered; // the last one
};

} // namespace stage
