#include "tools/stage/Stage.h"

#include "engine/object/Loop.h"
#include "tools/stage/Lines.h"

#include <cstdio>
#include <istream>

using namespace engine;

namespace stage {

Stage::Stage(std::string options) : _fixedOptions(std::move(options)) {
    Words none("");
    beginAnew(none);
}

void Stage::perform(std::string_view line) {
    Words words(line);
    if (words.atEnd() || words.peek().starts_with('#'))
        return;
    lineNamed(words.word()).perform(*this, words);
    words.finish();
    if (_run) {
        _folder->setLastTime(Time::utc());
        _knownNames.learn();
    }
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
        run(); // a script without lines still tells whether the game starts
        endRun(false);
        _complaints.raise();
        return true;
    } catch (const std::exception &failure) {
        if (_run)
            std::printf("This was on the screen:\n%s\n", _run->driver().tree().c_str());
        std::printf("%s:%d: failed: %s\n%s\n", name.c_str(), number, line.c_str(), failure.what());
        return false;
    }
}

Run &Stage::run() {
    if (_run)
        return *_run;
    if (!_folder)
        _folder.emplace(_options.data);
    Options options = _options;
    options.data = _folder->path();
    if (const auto last = _folder->lastTime()) {
        options.time = std::max(options.time.value_or(*last), *last);
        options.player.clear(); // the device has its player
        options.level.reset();
    }
    _run.emplace(options);
    _complaints.listenToLog();
    _run->start();
    _knownNames.learn();
    return *_run;
}

void Stage::beginAnew(Words &options) {
    endRun(false);
    _folder.reset();
    _options = {};
    _options.read(options);
    Words fixed(_fixedOptions);
    _options.read(fixed);
    fixed.finish();
    _chance = Random(_options.seed);
}

void Stage::restart(bool isKilled) {
    const Options &now = run().options();
    _options.size = now.size;
    _options.notch = now.notch;
    _options.time.reset(); // the device has its own by now, which may have been set back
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
    _folder->setLastTime(Time::utc());
    _run.reset();
}

} // namespace stage
