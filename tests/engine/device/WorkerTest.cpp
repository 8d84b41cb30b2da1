/*
 * Gives a worker two pieces of work, the first of which throws, and checks that the second runs
 * and the error becomes a complaint.
 */
#include "engine/device/Worker.h"

#include "tests/support/EngineTest.h"

using namespace engine;

using WorkerTest = EngineTest;

TEST_F(WorkerTest, AnExceptionEndsOnlyItsPieceOfWork) {
    frame();
    Worker worker;
    bool wentOn = false;
    worker.run([] { throw std::runtime_error("broken"); });
    worker.run([&] { wentOn = true; });
    worker.settle();
    frame();
    EXPECT_TRUE(wentOn);
    EXPECT_EQ(complaints, std::vector<std::string>{"broken"});
}
