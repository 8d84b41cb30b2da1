#include "game/powerups/PowerUpConverter.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "server/commands/catalogue/GameCommands.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float firstWait = 2;
constexpr float longestWait = 300;

std::vector<std::shared_ptr<MarrowenRow>> packRows() {
    std::vector<std::shared_ptr<MarrowenRow>> rows;
    for (const int pack : {Currency::Packs, Currency::CommonPacks, Currency::RarePacks, Currency::EpicPacks})
        rows.push_back((*Game::Me())["currencies"]->getOrCreate({pack}));
    return rows;
}

bool holdsPacks(const std::shared_ptr<MarrowenRow> &row) {
    return row->getInt("amount") > 0;
}

} // namespace

struct PowerUpConverter::StateIdle : ParentState<PowerUpConverter> {
    void enter(const ValueMap &) override {
        const auto rows = packRows();
        if (std::ranges::any_of(rows, holdsPacks))
            return convert();
        _m->_wait = 0;
        for (const auto &row : rows)
            row->onUpdate.listen(this, [this](const auto &updated) { rowUpdated(updated); });
    }

    void rowUpdated(const std::shared_ptr<MarrowenRow> &row) {
        if (holdsPacks(row))
            convert();
    }

private:
    void convert();
};

struct PowerUpConverter::StateConverting : ParentState<PowerUpConverter> {
    void enter(const ValueMap &) override {
        if (_m->_wait > 0)
            after(_m->_wait, this, [this] { send(); });
        else
            send();
    }

private:
    void send() {
        Server::PowerupConvert({_m.handle(), [converter = _m](const auto &) { afterConvert(*converter); }});
    }

    static void afterConvert(PowerUpConverter &converter) {
        converter._wait = std::clamp(converter._wait * 2, firstWait, longestWait);
        converter.toState<StateIdle>();
    }
};

void PowerUpConverter::StateIdle::convert() {
    toState<StateConverting>();
}

REGISTER(PowerUpConverter, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateConverting>("StateConverting");
}

void PowerUpConverter::started() {
    toState<StateIdle>();
}
