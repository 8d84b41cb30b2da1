#pragma once

#include "tools/sounds/Player.h"
#include "tools/sounds/Recipe.h"

#include <set>

namespace sounds {

// A piece of music: a band, parts that are written in bars, and the order in which they are played. What still rings at
// the end is heard at the beginning, so that it repeats without a seam.
class Score final : public Recipe {
public:
    // From the first line, which begins with the tempo.
    explicit Score(const std::string &line);

    void read(const std::string &line) override;
    Track play() override;

private:
    using Bar = std::vector<std::string>; // its words share its time evenly
    using Bars = std::vector<Bar>;

    // Lines by player, and the line "chords", which says how long the part is. Shorter ones repeat.
    using Part = std::map<std::string, Bars>;

    struct Change {
        double bar; // counted from the start of the piece
        Chord chord;
    };

    void addPlayer(std::string words);
    void addDrum(std::string words);
    void beginPart(std::string words);
    void addBars(const std::string &who, const std::string &words);
    void addToForm(std::string words);
    const Part &partNamed(const std::string &name) const;

    Bars lineOf(const std::string &who) const;
    std::vector<Stroke> strokesOf(const Bars &bars, const std::vector<Change> &changes) const;
    double secondsAt(double bar) const;

    double _tempo = 0; // beats a minute
    double _beats = 0; // of a bar
    double _swing = 0; // how late the second half of a beat comes, as a part of the beat
    float _room = 0;

    std::map<std::string, Player> _band;
    std::map<std::string, Part> _parts;
    Part *_part = nullptr;          // that is being read
    std::set<std::string> _written; // its lines so far; the others are those of the part that it is like
    std::vector<const Part *> _form;
};

} // namespace sounds
