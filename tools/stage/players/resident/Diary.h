#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

namespace stage {

// What a resident writes down, and prints in the evening: what the day brought, and what he owns after it. He tells it
// what he has just done, and it looks into his purse itself.
class Diary {
public:
    void beginDay(int day);
    void beginVisit();
    void endDay();
    void summarise() const; // a line for each day

    void popUp(const std::string &dialog) { _visits.back().push_back(dialog); }
    void game(int level, bool won);
    // What the purse has gained or lost since the last booking came from that.
    void book(const std::string &source);
    // Written down when it is new.
    void discover(const std::string &place);

private:
    using Purse = std::map<std::string, int>; // by the names of currencies and power-ups
    struct Day {
        int number = 0, games = 0, won = 0, level = 0, mostPopUps = 0, memory = 0;
        Purse purse;
        std::string news;
    };

    static Purse look();
    void discoverTodaysNews(); // tutorials and events
    std::string losses() const;

    std::vector<Day> _days;
    std::vector<std::vector<std::string>> _visits; // today's, with their pop-ups
    Purse _booked;
    std::map<std::string, Purse> _sources; // today's, by what brought them
    std::set<std::string> _known;
    std::vector<std::string> _news;       // today's
    std::map<int, int> _lossesInARow;     // by level, until it is won
    std::map<int, int> _mostLossesInARow; // by level
};

} // namespace stage
