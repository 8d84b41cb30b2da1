#pragma once

#include "engine/object/Template.h"
#include "tests/support/Driver.h"
#include "tests/support/EngineTest.h"
#include "tests/support/ScriptedServer.h"

// A whole game from its first moment, with a player in front of it and a game server that the test scripts.
class GameTest : public EngineTest {
protected:
    void start() {
        engine::Scene::setContent([] { engine::Template::load("scene")->make(); });
        engine::Scene::load();
        player.step(0.05);
    }
    // Up to the first context.
    void enter() {
        start();
        ASSERT_TRUE(player.until("contextWelcome")) << player.tree();
        player.step(1);
    }

    ScriptedServer server;
    Driver player;
};
