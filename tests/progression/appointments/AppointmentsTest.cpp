/*
 * Takes appointments and workers through their rules on small tables of its own, on both sides of
 * a request. The calls on Appointments return a number at once, 1 when the game accepts and 0 or
 * less when it refuses. serverSays() issues the server's command directly and gives back its
 * reason, so that a test can hold the two sets of rules against each other. later() lets time
 * pass, and coins() shows what was paid.
 */
#include "progression/appointments/Appointments.h"

#include "core/time/ServerTime.h"
#include "progression/appointments/AppointmentSync.h"
#include "progression/appointments/WorkersSync.h"
#include "server/commands/catalogue/EventCommands.h"
#include "tests/progression/OwnTablesGame.h"

using namespace engine;

namespace {

class AppointmentsTest : public OwnTablesGame {
protected:
    AppointmentsTest() {
        // Type 1 has prices and a pay, type 2 rises by its own experience and is active only with
        // 200 coins, type 3 costs more than the player has, and type 4 asks for a win first.
        table("appointments",
              "id|duration|max_concurrent|max_level|scheduling_cost|upgrade_cost|upgrade_cost_self|payout|active\n"
              "1|600|1|2|needs 50 coins|needs 10 coins|[7]|gives linear/0/100 coins\n"
              "2|60|2|9|||[5,20]||needs 200 coins\n"
              "3|60|1|1|needs 999 coins\n"
              "4|60|1|1|||||needs 1 win");
        enter();
    }

    // The call passed as the argument has already run when the body starts, so the half second is
    // there for its answer to arrive.
    int sent(int result) {
        player.step(0.5);
        return result;
    }
    // Past the game's own checks.
    template <class Command, class... Numbers> std::string serverSays(Numbers... numbers) {
        // Stays "nothing" if no answer comes, which keeps silence apart from an answer without a
        // reason.
        std::string reason = "nothing";
        Command(numbers..., [&](const ServerRequest::Ref &answer) { reason = answer->parsed()["refused"].text(); });
        player.step(0.5);
        return reason;
    }
};

TEST_F(AppointmentsTest, RunsFromItsPriceToItsPay) {
    std::string heard;
    Appointments::onAppointmentSet().listen(nobody, [&](const auto &) { heard += "set "; });
    Appointments::onAppointmentUpgrade().listen(nobody, [&](const auto &) { heard += "upgraded "; });
    Appointments::onAppointmentComplete().listen(nobody,
                                                 [&](const auto &end) { heard += std::to_string(end->code()); });
    add<AppointmentSync>()->onAppointmentReady.listen(nobody, [&](const auto &) { heard += "ready "; });

    EXPECT_EQ(sent(Appointments::AppointmentSet(1, 1)), 1);
    EXPECT_EQ(sent(Appointments::AppointmentUpgrade(1)), 1);
    // 200 at the start, less 50 for setting it and 10 for the upgrade.
    EXPECT_EQ(coins(), 140);
    EXPECT_EQ(Appointments::AppointmentUpgrade(1), 0);
    EXPECT_EQ(serverSays<ServerBase::AppointmentUpgrade>(1), "at its highest level");
    later(298);
    // The player asked for 1 second but the type's 600 hold, so about 300 seconds are half of it.
    // A longer wish does count, as the 500 seconds for type 2 show further down.
    EXPECT_NEAR(Appointments::PercentProgress(1), 0.5, 0.01) << "the player can't shorten it";
    EXPECT_EQ(Appointments::AppointmentComplete(1), -3);
    EXPECT_EQ(serverSays<ServerBase::AppointmentComplete>(1), "too early");
    later(330);
    later(60);
    EXPECT_EQ(Appointments::TimeLeft(1), 0);
    // Completed twice before an answer can arrive, and the second call still returns 1. The
    // answers then carry the codes 1 and 0, and the pay comes once: 140 + 200, where 200 fits 100
    // coins for each of two levels.
    Appointments::AppointmentComplete(1);
    EXPECT_EQ(sent(Appointments::AppointmentComplete(1)), 1);
    EXPECT_EQ(heard, "set upgraded ready 10");
    EXPECT_EQ(coins(), 340);
    EXPECT_EQ(Appointments::AppointmentComplete(1), -2);
}

TEST_F(AppointmentsTest, GameAndServerRefuseAlike) {
    sent(Appointments::AppointmentSet(1, 0));
    // One appointment of type 1 is running and its max_concurrent is 1, so a second is one too
    // many. Type 9 isn't in the table and is refused just like type 4, whose condition isn't met.
    for (const auto &[type, result, reason] : {std::tuple{1, -3, "too many"},
                                               {3, -2, "not affordable"},
                                               {4, -5, "not available"},
                                               {9, -5, "not available"}}) {
        EXPECT_EQ(Appointments::AppointmentSet(type, 0), result);
        EXPECT_EQ(serverSays<ServerBase::AppointmentSet>(type, 0), reason);
    }
    EXPECT_EQ(sent(Appointments::AppointmentCancel(1)), 1);
    EXPECT_EQ(Appointments::AppointmentCancel(1), -2);
    EXPECT_EQ(serverSays<ServerBase::AppointmentSet>(1, 2'000'000'000), "too long");
    // Only the first setting was paid, 200 - 50; the cancelled appointment gives nothing back.
    EXPECT_EQ(coins(), 150);
}

TEST_F(AppointmentsTest, RisesByItsOwnExperienceAsFarAsTheListGoes) {
    sent(Appointments::AppointmentSet(2, 0));
    EXPECT_FALSE(Appointments::UpgradeReady(1));
    give("appointments", "1", {{"xp_amount", 99}});
    // The two upgrades cost 5 and 20 of its own experience, 99 - 25 = 74. The third finds no
    // further price in the list and is refused, although max_level is 9.
    for (const int result : {1, 1, 0})
        EXPECT_EQ(sent(Appointments::AppointmentUpgrade(1)), result);
    EXPECT_EQ(serverSays<ServerBase::AppointmentUpgrade>(1), "not affordable");
    EXPECT_EQ(row("appointments", 1)->getInt("xp_amount"), 74);
    later(60);
    // Type 2 is active only with 200 coins, so an emptied purse blocks the completion of an
    // appointment that has run its time.
    give("currencies", "2", {{"amount", 0}});
    EXPECT_EQ(Appointments::AppointmentComplete(1), -4);
}

TEST_F(AppointmentsTest, TheWatchTellsOfEachNewEndAndOutlivesItsRows) {
    sent(Appointments::AppointmentSet(2, 0));
    sent(Appointments::AppointmentSet(2, 500));
    // After 100 seconds the first, 60 long, is over and the second, 500 long, is not. The watch is
    // added only now and must not report the old end.
    later(100);
    int ends = 0;
    add<AppointmentSync>()->onAppointmentReady.listen(nobody, [&](const auto &over) {
        ++ends;
        over->rowSet().remove(row("appointments", 2));
        over->rowSet().remove(over);
    });
    later(60);
    EXPECT_EQ(ends, 0) << "the first was over before";
    give("appointments", "1", {{"start_time", ServerTime::get()}});
    // Both run out during this wait, but the handler removes both rows at the first notice, so the
    // second must not be told of any more.
    later(1000);
    later(1000);
    EXPECT_EQ(ends, 1);

    sent(Appointments::AppointmentSet(2, 500));
    SceneObject::remove(add<AppointmentSync>());
    const auto last = row("appointments", 2);
    last->rowSet().remove(last);
    EXPECT_EQ(complaints, std::vector<std::string>());
}

TEST_F(AppointmentsTest, AWorkerIsBusyForItsDuration) {
    const auto purse = row("currencies", 2);
    EXPECT_EQ(WorkersSync::EndTime(*purse), -1);
    EXPECT_EQ(WorkersSync::TimeLeftProgress(*purse), 0);
    give("workers", "4", {{"type", 1}, {"work_start", ServerTime::get() - 250}, {"duration", 1000}});
    give("workers", "5", {{"type", 2}, {"work_start", 0}});
    give("currencies", "2", {{"worker", 4}});
    // 250 of 1000 seconds are gone, which leaves three quarters.
    EXPECT_NEAR(WorkersSync::TimeLeftProgress(*purse), 0.75, 0.01);
    later(1000);
    EXPECT_EQ(WorkersSync::TimeLeft(*purse), 0);
    // Running out of time doesn't free worker 4, which still has its work_start and is still named
    // by the purse. Worker 5, with a work_start of 0, is available.
    EXPECT_FALSE(WorkersSync::HasAvailableWorkerOfType(1));
    EXPECT_TRUE(WorkersSync::HasAvailableWorkerOfType(2));
}

} // namespace
