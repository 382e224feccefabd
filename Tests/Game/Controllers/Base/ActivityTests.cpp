/*
 * Checks how the hub with id 14 leads timed activities through their phases, marks the fleets and
 * items that belong to them, counts unread ones and keeps them for open dialogs. The tests send
 * server lines, let time pass with Wait, and read the results from the shared context tree or from
 * the hub. An activity is opened by a "ppa" line and appears only after its "end" line; "ppd"
 * takes it away. Times in the lines count from the moment they are sent.
 */
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>
#include <random>

namespace qd {

struct ActivityTest : BaseTest {
    ActivityTest() {
        Define("Hunt", {{"tag", "DestroyCargoEvent"}, {"name", "The hunt"}});
        Define("Ore", {{"tag", "Resource"}, {"inZezuRoduCount", 0}});
        Define("Gun", {{"tag", "Weapon"}, {"inZezuRoduCount", 0}});
        Define("Box", {{"tag", "MysteryBox"}, {"inZezuRoduCount", 0}});
        Define("Crate", {{"tag", "MysteryBox"}, {"inZezuRoduCount", 0}});
        // boxes that contain each other
        for (const auto& [box, held] : {std::pair("Box", "Crate"), {"Crate", "Box"}, {"Crate", "Gun"}})
            Context::Root()
                .Get(std::string("objects.") + box)
                ->Get<ContextList>("contents")
                ->SetItem("NEW", std::string(">!/objects.") + held);
        for (const char* fleet : {"Raider", "Miner"}) Define(fleet, {{"tag", "FleetTemplate"}, {"rank", 3}});
        Make<ZezuRoduController>("14", "ZezuRodu", "ZezuRodu");
        Hub = Base->FindObj<ZezuRoduController>("14");
        // The lists of prizes come before any activity: Raider gives Ore and Box, Miner gives Ore.
        // Since Box and Crate hold each other, following the contents must stop at a box that was
        // already visited.
        Tell("v,14,flpp,Raider,Ore;Box,"), Tell("v,14,flpp,Miner,Ore,");
    }

    // An activity that doesn't exist shows as a single space, which the tests use as the sign that
    // it has gone.
    std::string StateOf(const std::string& id) const { return Shown("[instances.base.14.act." + id + ".isActive]"); }

    // Returns how often fleets and items are marked as targets or prizes of events.
    static int Marks() {
        int marks = 0;
        for (const char* fleet : {"Raider", "Miner"})
            marks += Context::Root().GetValueOrElse(std::string("objects.") + fleet + ".ppActivityCount", 0);
        for (const char* item : {"Ore", "Gun", "Box", "Crate"})
            marks += Context::Root().GetValueOrElse(std::string("objects.") + item + ".inZezuRoduCount", 0);
        return marks;
    }

    Ref<ZezuRoduController> Hub;
};

TEST_F(ActivityTest, GoesThroughItsPhasesAndDisappears) {
    Tell("v,14,ppa,A"), Tell("v,14,ppt,A,Raider;Miner;Nobody");
    Tell("v,14,tm,A,100,200,30,10");
    EXPECT_TRUE(Hub->Activities().empty()) << "an event must not appear before the server has sent all of it";
    EXPECT_EQ(Tell("v,14,end,A"), "taken");
    // The activity runs from second 100 to 200, is listed 30 seconds before it begins and gives
    // notice 10 seconds before. The rows are checked at about 1, 71, 92, 101, 199 and 201 seconds,
    // just around the changes at 70, 90, 100 and 200. The 7 marks are 2 for the fleets Raider and
    // Miner, 4 for Raider's prizes (Ore, Box, and Crate and Gun through the boxes) and 1 for
    // Miner's Ore.
    const struct {
        double After;
        const char* State;
        int Marks;
        bool IsListed, HasNotice;
    } ROWS[] = {{1, "-1", 0, false, false}, {70, "0", 0, true, false}, {21, "0", 0, true, true},
        {9, "1", 7, true, true}, {98, "1", 7, true, true}, {2, " ", 0, false, false}};
    for (const auto& row : ROWS) {
        Wait(row.After);
        Wait(0.01);
        EXPECT_EQ(StateOf("A"), row.State) << row.After;
        EXPECT_EQ(Marks(), row.Marks) << row.After;
        EXPECT_EQ(!Hub->Activities().empty(), row.IsListed) << row.After;
        const auto* activity = Hub->Find("A");
        EXPECT_EQ(activity && activity->WantsNotification(), row.HasNotice) << row.After;
    }
    EXPECT_EQ(Hub->Find("A"), nullptr);
}

// A timed event of the base is also an activity in the list of all events. Both must always be in the same phase, even
// if the server sends new times.
TEST_F(ActivityTest, HasTheSamePhasesAsItsEventInTheBase) {
    Tell("t,7,Hunt");
    Set("7", "hideInSad", 0), Set("7", "hideNotification", 0);
    Set("7", "finalQueryDelay", 25.f);
    Tell("v,7,et,10,0,20,30,5,0");
    EXPECT_EQ(Hub->Find("7"), nullptr);
    Tell("v,7,end");
    const Ref<TimedEncounter> event = Base->FindObj<TimedEncounter>("7");
    std::string states;
    for (int second = 1; second <= 31; ++second) {
        Wait(1);
        // The new times are the old ones seen from second 12: the end at 20 is now 8 away, the
        // closing at 30 is 18 away, and the results at 25 are 13 away. No phase may shift because
        // of them.
        if (second == 12) Set("7", "finalQueryDelay", 13.f), Tell("v,7,et,0,0,8,18,0,0");
        const std::string state = StateOf("7");
        // Adds a state only when it changes. A 1 straight after -1 would look like a repeat, but
        // here 0 always comes between them.
        if (!states.ends_with(state)) states += state;
        if (event->IsDisposed()) break;
        EXPECT_EQ(state == "1", event->IsEventInRunningState()) << second;
        // Closing begins at second 20, but the results are ready only at 25. The activity is in
        // state 4 until then and in state 2 afterwards.
        EXPECT_EQ(state == "2", event->IsEventInClosingState() && event->IsQueryDelayComplete()) << second;
    }
    EXPECT_EQ(states, "-10142 ");
    EXPECT_TRUE(event->IsDisposed());
    EXPECT_EQ(Hub->Find("7"), nullptr);
}

// The server repeats the event's times, a property changes, or a dialog opens. At whatever second this happens, the
// activity must go through its phases at the same times as usual.
TEST_F(ActivityTest, RepeatedTimesAndDialogsDoNotDelayPhases) {
    struct Times {
        int Announced, Begins, Ends, Closes, Results;
    };
    // Seconds from the start of a run. The later rows begin at once, have begun 5 seconds ago, or
    // are already past their end and only wait for results and closing.
    constexpr Times ROWS[] = {{5, 10, 20, 30, 25}, {0, 0, 20, 30, 0}, {0, -5, 12, 18, 15}, {0, 0, 0, 9, 4}};
    enum class Kind { NOTHING, TIMES, PROPERTY, DIALOG };
    int id = 20;
    const auto tell = [&](const std::string& name, const Times& times, int now) {
        // Turns a time of the run into the seconds that remain at `now`. The extra half second
        // puts each change between two checks: an end at 20 is sent as 20.5 at the start and as
        // 8.5 at second 12, and both fall due at 20.5. A time that has passed becomes 0.
        const auto left = [&](int time) { return time > 0 ? std::max(time + 0.5 - now, 0.0) : 0.0; };
        Set(name, "finalQueryDelay", static_cast<float>(left(times.Results)));
        Tell(fmt::format("v,{},et,{},0,{},{},{},0", name, left(times.Begins), left(times.Ends), left(times.Closes),
            left(times.Announced)));
    };
    const auto live = [&](const Times& times, Kind kind, int when) {
        const std::string name = ToText(++id);
        Tell("t," + name + ",Hunt");
        Set(name, "hideInSad", 0), Set(name, "hideNotification", 0);
        tell(name, times, 0);
        Tell("v," + name + ",end");
        std::string states;
        // Goes one second past the closing, because the added half second makes the activity
        // vanish only after the check at `Closes`.
        for (int second = 1; second <= times.Closes + 1; ++second) {
            Wait(1);
            if (second == when && kind == Kind::TIMES) tell(name, times, second);
            // Hides the event and shows it again, so the property ends with its old value and only
            // the change itself can disturb the phases.
            if (second == when && kind == Kind::PROPERTY)
                for (const int isHidden : {1, 0}) Set(name, "hideInSad", isHidden);
            if (second == when && kind == Kind::DIALOG) Hub->BeginShowing();
            const std::string state = StateOf(name);
            states += state == "3" ? " " : state;  // 3 means that it has ended, but a dialog still shows it
        }
        if (kind == Kind::DIALOG) Hub->EndShowing();
        EXPECT_EQ(Hub->Find(name), nullptr);
        EXPECT_EQ(Base->FindObj<TimedEncounter>(name), nullptr);
        return states;
    };
    // The run without disturbance gives the expected states, one for each second. Each kind of
    // disturbance is then tried at each second before the closing, with a new id for each run so
    // that nothing is left over from the last.
    for (const Times& times : ROWS) {
        const std::string undisturbed = live(times, Kind::NOTHING, 0);
        for (const Kind kind : {Kind::TIMES, Kind::PROPERTY, Kind::DIALOG})
            for (int when = 1; when < times.Closes; ++when)
                EXPECT_EQ(live(times, kind, when), undisturbed)
                    << static_cast<int>(kind) << " after " << when << " of " << times.Closes;
    }
}

TEST_F(ActivityTest, CountsUnreadActivities) {
    const auto unread = [&] { return Shown("[instances.base.14.unreadActivities]"); };
    for (const char* id : {"A", "B"})
        for (const char* line : {"v,14,ppa,", "v,14,end,"}) Tell(line + std::string(id));
    Tell("v,14,tm,A,0,50,0,0"), Tell("v,14,tm,B,0,60,0,0");
    EXPECT_EQ(unread(), "2");
    // Hiding B and reading A each take one off the count of 2. Only the reading is told to the
    // server.
    Set("14", "act.B.hideInSad", 1);
    Hub->ReadActivity("A");
    EXPECT_EQ(unread(), "0");
    EXPECT_EQ(TakeOrders(), "c 14 r,A\n");
    Hub->ReadActivity("A");
    EXPECT_EQ(TakeOrders(), "") << "an event must be reported as read only once";
}

// The player looks for a kind of fleet for an event. As long as the event goes on, the display must lead to the next
// one.
TEST_F(ActivityTest, KeepsTheSoughtFleetUntilTheEventEnds) {
    const Context& raider = *Context::Root().Exists("objects.Raider");
    Hub->SetLastTarget(raider, 100, "A");
    EXPECT_EQ(Context::Root().GetValueOrElse("hud.sought.template", ""), "")
        << "an unknown event must not set a target";
    for (const char* id : {"A", "B"})
        Tell(std::string("v,14,ppa,") + id), Tell(fmt::format("v,14,tm,{},0,200,0,0", id)),
            Tell(std::string("v,14,end,") + id);
    Hub->SetLastTarget(raider, 100, "A");
    // The level is the fleet's rank of 3, and the remaining time is that of activity A, which ends
    // in 200 seconds.
    EXPECT_EQ(Shown("[hud.sought.template] [hud.sought.level] [hud.sought.activity.timer.rem]"), "Raider 3 200");
    Tell("v,14,ppd,B");
    EXPECT_EQ(Shown("[hud.sought.template]"), "Raider");
    Tell("v,14,ppd,A");
    EXPECT_EQ(Shown("[hud.sought.template]"), "");
}

// If an event ends while a dialog shows it, the dialog must keep it. The server can begin it again meanwhile.
TEST_F(ActivityTest, StaysInAnOpenDialogAfterItsEndAndCanRestart) {
    Tell("v,14,ppa,A"), Tell("v,14,tm,A,0,50,0,0"), Tell("v,14,end,A");
    Hub->BeginShowing();
    Tell("v,14,ppd,A");
    EXPECT_EQ(StateOf("A"), "3");
    EXPECT_EQ(Hub->Activities().size(), 1);
    // A begins again while the dialog still holds its ended form. Closing the dialog must
    // therefore not remove it, whereas in the second round, without a restart, it must.
    Tell("v,14,ppa,A"), Tell("v,14,tm,A,0,50,0,0"), Tell("v,14,end,A");
    Hub->EndShowing();
    EXPECT_EQ(StateOf("A"), "1");
    Hub->BeginShowing();
    Tell("v,14,ppd,A");
    Hub->EndShowing();
    EXPECT_EQ(Hub->Find("A"), nullptr);
}

// Sends lines in a random but repeatable order, since the seed is fixed. Marks are counters, so
// whatever an activity adds when it starts must be taken off again at its end, even if its
// targets, its times or the lists of prizes have changed in between. A forgotten or doubled step
// leaves the sum other than 0.
TEST_F(ActivityTest, NoMarkRemainsAfterAllActivitiesEnd) {
    std::mt19937 chance(7);
    const auto one = [&](std::initializer_list<const char*> of) {
        return std::string(of.begin()[chance() % of.size()]);
    };
    for (int step = 0; step < 400; ++step) {
        const std::string id = one({"A", "B", "C"});
        switch (chance() % 7) {
            case 0: Tell("v,14,ppa," + id), Tell("v,14,end," + id); break;
            case 1: Tell("v,14,ppd," + id); break;
            case 2: Tell("v,14,ppt," + id + "," + one({"Raider", "Miner", "Raider;Miner", ""})); break;
            case 3: Tell("v,14,tm," + id + "," + one({"0,9,0,0", "5,9,0,0", "-1,0,0,0", "0,3,0,0"})); break;
            case 4:
                Tell("v,14,flpp," + one({"Raider", "Miner"}) + "," + one({"Ore;Gun", "Box", "Crate;Ore", ""}) + ",");
                break;
            case 5:
                if (Hub->Find(id)) Set("14", "act." + id + ".hideInSad", static_cast<int>(chance() % 2));
                break;
            default: Wait(2);
        }
    }
    for (const char* id : {"A", "B", "C"}) Tell(std::string("v,14,ppd,") + id);
    EXPECT_EQ(Marks(), 0);
}

}  // namespace qd
