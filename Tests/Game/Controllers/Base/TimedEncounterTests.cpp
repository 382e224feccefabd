#include "Game/Controllers/Base/Events/SectorEvents.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>

namespace qd {

struct TimedEncounterTest : BaseTest {
    TimedEncounterTest() { Define("Clash", {{"tag", "BaseEncounterEvent"}}); }

    BaseEncounterEventController& Begin(std::string_view id) const {
        return Make<BaseEncounterEventController>(id, "Clash");
    }
};

struct Heard : Disposable {
    explicit Heard(BaseController& base) {
        base.OnEventStarted.Add<&Heard::Start>(this);
        base.OnEventCompleted.Add<&Heard::End>(this);
        base.OnTimedEncounterDisposed.Add<&Heard::Close>(this);
    }
    void Start(TimedEncounter&, bool isHeard) { Steps += isHeard ? "S" : "s"; }
    void End(TimedEncounter&, bool isHeard) { Steps += isHeard ? "E" : "e"; }
    void Close(TimedEncounter&) { Steps += "C"; }
    // a capital letter means that a phase begins or ends now, a small one that this has happened before
    std::string Steps;
};

// For each phase of an event, tests that it is over, that it is going on, and that it is still to come.
TEST_F(TimedEncounterTest, GoesThroughTheRemainingPhases) {
    const struct {
        // `Times` are the start, an unused time, the end, the closing, the announcement and the notice
        const char *Name, *Times;
        const char *AtOnce, *InTheEnd;
        float Delay = 0;
    } ROWS[] = {
        {"all phases are ahead", "10,0,20,30,5,8", "", "SEC"},
        {"the event begins now", "0,0,20,30,0,0", "s", "sEC"},
        {"the event is running", "-5,0,20,30,-9,-8", "s", "sEC"},
        {"only its shop is open", "0,0,0,30,0,0", "se", "seC"},
        {"everything is over", "0,0,0,0,0,0", "eC", "eC"},
        {"results come after the shop has closed", "0,0,10,20,0,0", "s", "sEC", 25},
    };
    int id = 1;
    for (const auto& row : ROWS) {
        const Ref<Heard> heard = New<Heard>(*Base);
        const std::string name = ToText(id++);
        const Ref<BaseEncounterEventController> event = &Begin(name);
        if (row.Delay > 0) Set(name, "finalQueryDelay", row.Delay);
        EXPECT_EQ(Tell("v," + name + ",et," + row.Times), "taken");
        EXPECT_EQ(heard->Steps, row.AtOnce) << row.Name;
        for (int second = 0; second < 22; ++second) Wait(1);
        EXPECT_EQ(event->IsQueryDelayComplete(), row.Delay == 0 || event->IsDisposed()) << row.Name;
        EXPECT_EQ(event->IsDisposed(), std::string_view(row.Times).starts_with("0,0,0,0")) << row.Name;
        for (int second = 0; second < 10; ++second) Wait(1);
        EXPECT_EQ(heard->Steps, row.InTheEnd) << row.Name;
        EXPECT_TRUE(event->IsDisposed()) << row.Name;
        heard->Dispose();
    }
}

TEST_F(TimedEncounterTest, LocksRelocationAndAllianceUntilItEnds) {
    Begin("7");
    Tell("v,7,et,0,0,20,30,0,0");
    Tell("v,7,lrt,0"), Tell("v,7,lat,5");
    Wait(1);
    EXPECT_EQ(Shown("[instances.base.7.lockRelocate] [instances.base.7.lockAlliance]"), "1 0");
    Wait(5);
    EXPECT_EQ(Shown("[instances.base.7.lockRelocate] [instances.base.7.lockAlliance]"), "1 1");
    Wait(15);
    EXPECT_EQ(Shown("[instances.base.7.lockRelocate] [instances.base.7.lockAlliance]"), "0 0");
}

TEST_F(TimedEncounterTest, TheBaseNamesTheSectorOfTheRunningEvent) {
    const char* SECTOR = "[instances.base.BaseEncounterEvent.targetSector]";
    Context::Root().SetItem("static.baseEncounterEvent.targetSector", 0);
    Begin("7"), Begin("8");
    EXPECT_EQ(Tell("v,7,nrs,600:x:700"), "taken");
    Tell("v,8,nrs,400");
    EXPECT_EQ(Shown(SECTOR), "0");
    Tell("v,7,et,0,0,20,30,0,0"), Tell("v,8,et,0,0,20,30,0,0");
    EXPECT_EQ(Shown(SECTOR), "400") << "the sector of the event that began last must be shown";
    Tell("v,7,d");
    EXPECT_EQ(Shown(SECTOR), "400") << "the end of another event must not change the sector";
    Begin("9"), Tell("v,9,nrs,500"), Tell("v,9,et,0,0,20,30,0,0"), Tell("v,9,d");
    EXPECT_EQ(Shown(SECTOR), "400") << "the sector of the event that still runs must be shown again";
    Wait(21);
    EXPECT_EQ(Shown(SECTOR), "0");
}

TEST_F(TimedEncounterTest, FleetsOfAnEventInheritADefinition) {
    Define("Raider", {{"tag", "FleetTemplate"}, {"rank", 3}, {"generalLoot", "Patrol"}});
    Define("Ore", {{"tag", "Resource"}}), Define("Box", {{"tag", "MysteryBox"}});
    Begin("7");
    Tell("v,7,fpp,Chief,Raider,Armour,0,100"), Tell("v,7,fpp,Chief,Raider,,,50");
    EXPECT_EQ(Shown("[objects.Chief.rank] [objects.Chief.eventpoint] [objects.Chief.resistanceKey]"), "3 100 Armour");
    EXPECT_EQ(Tell("v,7,flpp,Chief,Ore:1.5;nothing,10;Box:0:1:3"), "taken");
    EXPECT_EQ(Tell("v,7,flpp,Chief,,10;Box:x:1:3"), "bad");
    Tell("v,7,flpp,Chief,Ore:1.5,10;Box:0:1:3");
    EXPECT_EQ(Shown("[objects.Chief.generalLootRedirect.Ore.highlighted] [objects.Chief.lootRedirect.items.0.tier]"),
        "1.5 1");
    Tell("v,7,flpp,Chief,,");
    EXPECT_EQ(Shown("[objects.Chief.generalLoot]"), "Patrol")
        << "a fleet without loot of its own must have the loot of its definition";
    Context::Root().SetItem("fleetThemes.Thorns.nameContext", "Thornbacks");
    Tell("v,7,ftm,Chief,,Thorns");
    EXPECT_EQ(Context::Root().GetValueOrElse("objects.Chief.name", ""), "Thornbacks")
        << "the fleet must have the name that maps show";
    EXPECT_EQ(Tell("v,7,fpp,Chief"), "bad");
}

}  // namespace qd
