#pragma once

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Loop.h"
#include "engine/object/Scene.h"
#include "engine/object/Template.h"

#include <gtest/gtest.h>

// A headless engine at its first moment, with a clock that only moves when the test steps it.
class EngineTest : public testing::Test {
protected:
    EngineTest() {
        engine::Time::setClock(&clock);
        engine::log::listen([this](const std::string &text, const std::string &, engine::LogLevel level) {
            if (level != engine::LogLevel::Plain)
                complaints.push_back(text);
        });
    }
    ~EngineTest() override {
        engine::Scene::clear();
        engine::StaticState::resetAll();
    }

    // An object in the scene, made from a template's text.
    static engine::Ref<engine::SceneObject> build(const std::string &xml) {
        const auto authored = engine::Template::parse(xml, "test.xml");
        const auto made = authored->make();
        delete authored.get();
        return made;
    }

    void frame(double seconds = 0.02) {
        clock.step(seconds);
        engine::Loop::frame(seconds);
    }
    // Many frames of a fiftieth of a second.
    void play(double seconds) {
        for (; seconds > 1e-9; seconds -= 0.02)
            frame(std::min(seconds, 0.02));
    }

    engine::SteppedClock clock;
    std::vector<std::string> complaints; // everything logged above plain
};
