/*
 * Performs script lines on one game or on a town of several. Each line is looked up by its first
 * word and performed, and then the open complaints are raised or printed. `run` creates the game
 * when it is first needed, from `_options` and the device's folder; `endRun` destroys it but keeps
 * the folder with its last time, and `beginAnew` drops the folder too. While `_town` is set there
 * is no `_run`, as `town` ends the one and `run` refuses to start another.
 */
#include "tools/stage/Stage.h"

#include "engine/object/Loop.h"
#include "tools/stage/Lines.h"
#include "tools/stage/town/TownLine.h"

#include <cstdio>
#include <istream>

using namespace engine;

namespace stage {

Stage::Stage(std::string options, TownLine *townLine) : _fixedOptions(std::move(options)), _townLine(townLine) {
    Words none("");
    beginAnew(none);
}

void Stage::perform(std::string_view line) {
    Words words(line);
    if (words.atEnd() || words.peek().starts_with('#'))
        return;
    // `device` and `options` stay with the stage even while a town is up. Any other line is the
    // town's alone, and nothing below is done for it here.
    if (_town && words.peek() != "device" && words.peek() != "options")
        return _town->perform(line);
    lineNamed(words.word()).perform(*this, words);
    words.finish();
    _toll.tell(line);
    if (_run) {
        // The folder exists whenever `_run` does, since `run` makes it first.
        _folder->setLastTime(Time::utc());
        if (_run->ledger())
            _run->ledger()->accept();
        _knownNames.learn();
    }
    if (_options.proofreads)
        _complaints.print(line);
    else
        _complaints.raise();
}

bool Stage::perform(std::istream &script, const std::string &name) {
    std::string line;
    int number = 0;
    try {
        while (++number, std::getline(script, line)) {
            perform(line);
            std::fflush(stdout);
        }
        line = "the end of the game";
        if (!_town)
            run(); // a script without lines still tells whether the game starts
        end();
        return true;
    } catch (const std::exception &failure) {
        if (const std::string shown = screen(); !shown.empty())
            std::printf("This was on the screen:\n%s\n", shown.c_str());
        std::printf("%s:%d: failed: %s\n%s\n", name.c_str(), number, line.c_str(), failure.what());
        return false;
    }
}

void Stage::end() {
    if (_town)
        _town->end();
    _town.reset();
    endRun(false);
    _complaints.raise();
}

std::string Stage::screen() {
    if (_town)
        return _town->screen();
    return _run ? _run->driver().tree() : "";
}

Town &Stage::town() {
    if (_town)
        return *_town;
    endRun(false);
    _complaints.listenToLog(); // the server's
    return _town.emplace(_fixedOptions);
}

Run &Stage::run() {
    if (_town)
        throw Failure("the games of several devices are reached by lines alone");
    if (_run)
        return *_run;
    if (!_folder)
        _folder.emplace(_options.data);
    Options options = _options;
    options.data = _folder->path();
    if (const auto last = _folder->lastTime()) {
        // Without a line to a town, the start is never before the stored time: with 500 stored, an
        // option of 300 starts at 500, and one of 900 at 900.
        options.time = std::max(options.time.value_or(*last), *last);
        options.player.clear(); // the device has its player
        options.level.reset();
    }
    if (_townLine)
        options.time = _townLine->utc();
    _run.emplace(options, _townLine);
    if (options.slow)
        _toll.watch(_run->driver(), *options.slow);
    // Needed anew for each game, because the end of the last one has reset the process-wide state;
    // and before `start`, so that errors logged there count.
    _complaints.listenToLog();
    _run->start();
    _knownNames.learn();
    return *_run;
}

void Stage::beginAnew(Words &options) {
    if (_town)
        end();
    endRun(false);
    _folder.reset();
    _options = {};
    _options.read(options);
    Words fixed(_fixedOptions);
    // Read second, so that the fixed options win over the script's.
    _options.read(fixed);
    fixed.finish();
    _chance = Random(_options.seed);
}

void Stage::restart(bool isKilled, double pause) {
    // `now` lies inside the run, so what is needed of it is copied before `endRun` destroys it.
    const Options &now = run().options();
    _options.size = now.size;
    _options.notch = now.notch;
    _options.time.reset(); // the device has its own by now, which may have been set back
    if (pause > 0)
        _options.time = Time::utc() + pause;
    endRun(isKilled);
}

void Stage::setConnection(Connection connection) {
    _options.connection = connection;
    if (_run)
        _run->connect(connection);
}

void Stage::endRun(bool isKilled) {
    if (!_run)
        return;
    if (!isKilled)
        Loop::quit();
    // Has to come before the reset, which puts all process-wide state back.
    _folder->setLastTime(Time::utc());
    _run.reset();
}

} // namespace stage
