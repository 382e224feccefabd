#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <queue>
#include <random>

namespace qd {

// Sectors are added, moved and removed at random, also in circles. The shortest way from one to another must be the
// same as in a simple search of all ways.
TEST(SectorConnections, FindsTheShortestWarpPath) {
    constexpr int SPACE = -1, SECTORS = 8;

    struct Sector {
        int Parent = SPACE, Told = SPACE;
        EventSectorWarpingMode Mode = EventSectorWarpingMode::ENABLED;
        int Lock = 0;
    };

    std::map<int, Sector> model;
    SectorConnections tree;
    std::mt19937 random(3);
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const auto isBelow = [&](int index, int above) {
        while (index != SPACE && index != above) index = model[index].Parent;
        return index == above;
    };
    const auto add = [&](int index) {  // sectors that name this one as their parent belong to it again
        if (!model.emplace(index, Sector()).second) return;
        for (auto& [other, sector] : model)
            if (sector.Told == index && sector.Parent == SPACE) sector.Parent = index;
    };
    // Returns the number of steps from one sector to another, or -1. All sectors on the way must be open; space always
    // is.
    const auto search = [&](int from, int to) {
        if (from == to && model.contains(from)) return model[from].Mode == EventSectorWarpingMode::DISABLE ? -1 : 0;
        const auto place = [&](int index) { return model.contains(index) ? index : SPACE; };
        const auto isOpen = [&](int index) {
            return index == SPACE || (model[index].Mode == EventSectorWarpingMode::ENABLED && model[index].Lock != 1);
        };
        std::map<int, int> far{{place(from), 0}};
        std::queue<int> next({place(from)});
        while (!next.empty()) {
            const int at = next.front();
            next.pop();
            if (!isOpen(at)) continue;
            if (at == place(to)) return far[at];
            std::vector<int> neighbours;
            if (at != SPACE) neighbours.push_back(model[at].Parent);
            for (const auto& [index, sector] : model)
                if (sector.Parent == at) neighbours.push_back(index);
            for (const int other : neighbours)
                if (far.emplace(other, far[at] + 1).second) next.push(other);
        }
        return -1;
    };
    for (int step = 0; step < 4000; ++step) {
        const int index = pick(SECTORS), parent = pick(SECTORS + 2) - 1;
        if (pick(4) == 0) {
            EXPECT_EQ(static_cast<bool>(tree.Remove(index)), model.erase(index) > 0);
            for (auto& [other, sector] : model)
                if (sector.Parent == index) sector.Parent = SPACE;
        } else {
            const auto mode = pick(4) > 0 ? EventSectorWarpingMode::ENABLED
                                          : static_cast<EventSectorWarpingMode>(pick(3));
            tree.Set(index, parent, mode);
            add(index);
            model[index].Mode = mode;
            model[index].Parent = SPACE;
            model[index].Told = parent;
            if (parent >= 0) add(parent);
            if (parent >= 0 && !isBelow(parent, index)) model[index].Parent = parent;
            tree.Find(index)->LockState = model[index].Lock = pick(6) == 0;
            ASSERT_EQ(tree.Find(index)->IsOrphan(), parent >= 0 && model[index].Parent == SPACE);
        }
        const int from = pick(SECTORS), to = pick(SECTORS);
        ASSERT_EQ(tree.WarpPath(from, to).value_or(-1), search(from, to))
            << "step " << step << ", from " << from << " to " << to;
    }
}

struct EventSectorTest : BaseTest {
    struct Listener : Disposable {
        void Add(const EventSectorLinkData& link) { Heard += "+" + ToText(link.Id); }

        void Remove(const EventSectorLinkData& link) { Heard += "-" + ToText(link.Id); }

        void Move(const EventSectorLinkData& link) { Heard += ">" + ToText(link.Id); }

        void Refresh(const EventSectorLinkData& link) { Heard += "=" + ToText(link.Id); }

        void Close(std::string_view map) { Heard += "closed " + std::string(map); }

        std::string Heard;
    };

    EventSectorTest() {
        Sectors->OnAddEventSector.Add<&Listener::Add>(Heard.Get());
        Sectors->OnRemoveEventSector.Add<&Listener::Remove>(Heard.Get());
        Sectors->OnUpdateEventSectorParent.Add<&Listener::Move>(Heard.Get());
        Sectors->OnRefreshEventSector.Add<&Listener::Refresh>(Heard.Get());
        Base->OnWarpGateClosed.Add<&Listener::Close>(Heard.Get());
    }

    ~EventSectorTest() override { Sectors->Dispose(); }

    // Sends a message. Returns "taken", "left" or "bad" as in `BaseTest::Tell`, and which listeners were called.
    std::string TellSectors(const std::string& line) const {
        std::string result;
        try {
            result = Sectors->Dispatch(Split(line, ',')) ? "taken" : "left";
        } catch (const BadLine&) {
            result = "bad";
        }
        return result + " " + std::exchange(Heard->Heard, {});
    }

    static std::string Start(int map, int parent, const std::string& warping = "enabled") {
        return "esd,base," + ToText(map) + "," + ToText(parent) + ",FALSE,look,True," + warping
            + ",Deep[SPACE]Rift,,true,act,loot,text,Gate,a;b,Enabled";
    }

    const Ref<Listener> Heard = New<Listener>();
    const Ref<NonResidentialSectorController> Sectors = New<NonResidentialSectorController>(*Base);
};

TEST_F(EventSectorTest, SectorsAppearMoveAndEnd) {
    const std::string place = "[nonResidentialSectorThemes.";
    const std::pair<std::string, const char*> LINES[] = {
        // clang-format off
        {Start(700, 100), "taken +0+6"}, {Start(700, 100), "taken =6"}, {Start(800, 700), "taken +7"}, {Start(700, 800), "taken >6"},
        {Start(700, 200), "taken +1>6"},
        {"esd,dym,800,0,0,0,0,30,0.5", "taken =7"}, {"esd,ssl,800,1", "taken =7"}, {"esd,base,900,100,maybe", "left "}, {"esd,news,700,1", "left "},
        {"esd,end,x", "bad "}, {"esd,ssl,-5,1", "bad "},
        // clang-format on
    };
    for (const auto& [line, heard] : LINES) EXPECT_EQ(TellSectors(line), heard) << line;
    EXPECT_EQ(
        Shown(place + "6.shortName] " + place + "6.allowedFactions.1] " + place + "6.escortMode]"), "Deep Rift b 1");
    EXPECT_EQ(Shown(place + "7.timer.rem] " + place + "7.timer.duration] " + place + "7.lockState]"), "30 60 0");
    EXPECT_FALSE(Sectors->IsSectorIDLocked(800));
    EXPECT_TRUE(Sectors->IsSectorIDLocked(700)) << "a sector must be closed until the server opens it";
    EXPECT_TRUE(Sectors->CanWarp(700, 800));
    EXPECT_EQ(Shown(place + "warpPathLen]"), "1");
    Wait(31);
    EXPECT_EQ(std::exchange(Heard->Heard, {}), "closed 800");
    TellSectors("esd,dym,700,0,0,0,1,30,1");
    EXPECT_FALSE(Sectors->CanWarp(700, 800));
    EXPECT_FALSE(Sectors->CanMoveFromHome(800)) << "a sector behind a closed gate must be out of reach";
    EXPECT_FALSE(Sectors->CanFly(200, 800));
    EXPECT_TRUE(Sectors->CanFly(800, 200)) << "a closed gate must not keep fleets from leaving";
    TellSectors(Start(800, 700, "disable"));
    TellSectors("esd,dym,700,0,0,0,0,30,1");
    EXPECT_TRUE(Sectors->CanFly(200, 800)) << "a sector must stay within reach by gates if jumps are disabled";
    EXPECT_FALSE(Sectors->CanWarp(200, 800));
    Sectors->SetTrackedSectorSlot(6);
    EXPECT_EQ(Shown(place + "trackedSector.mapId]"), "700");
    EXPECT_EQ(TellSectors("esd,end,700"), "taken -6");
    EXPECT_EQ(Shown(place + "trackedSectorSlot]"), "0");
    EXPECT_TRUE(Sectors->GetEventSectorLinks().back()->IsOrphan());

    Sectors->UpdateSectorMaintenance("800:x:900", 10, 100, 0.25f);
    Sectors->UpdateSectorMaintenanceState(true);
    EXPECT_EQ(Shown(place + "7.sectorLockCounter.duration] " + place + "7.sectorLockCounter.rem] " + place
                  + "7.combatLockCounter.rem]"),
        "400 100 10");
    EXPECT_TRUE(Sectors->IsSectorInMaintenance(800) && !Sectors->IsSectorInMaintenance(700));
}

// Everything that shows a sector uses this state.
TEST_F(EventSectorTest, ShowsWhetherThePlayerMayEnter) {
    Context::Root().SetItem("instances.base.Outpost.type.level", 3);
    TellSectors(Start(700, 100));
    const std::pair<const char*, const char*> LINES[] = {{"esd,dym,700,0,0,0,0,600,0.1", "OPEN 0"},
        {"esd,dym,700,0,0,0,1,600,0.1", "SHUT 0"}, {"esd,dym,700,0,0,0,0,600,0.1", "OPEN 0"},
        {"esd,ssl,700,1", "IN_MAINTENANCE 0"}, {"esd,ssl,700,0", "OPEN 0"}, {"esd,brl,700,4", "NEEDS_BRIDGE 0"}};
    const auto state = [] {
        return Shown("[nonResidentialSectorThemes.6.state] [nonResidentialSectorThemes.6.closes]");
    };
    EXPECT_EQ(state(), "SHUT 0") << "a sector must be closed until the server opens it";
    for (const auto& [line, shown] : LINES) {
        TellSectors(line);
        EXPECT_EQ(state(), shown) << line;
    }
    Context::Root().SetItem("instances.base.Outpost.type.level", 4);
    doors::RootView::OnBaseChanged.Raise();
    EXPECT_EQ(state(), "OPEN 0");
    Sectors->UpdateSectorMaintenance("700", 10, 100, 1);
    EXPECT_EQ(state(), "OPEN 0") << "maintenance must not be shown before it is announced";
    Sectors->UpdateSectorMaintenanceState(true);
    EXPECT_EQ(state(), "CLOSES 1");
}

// Everything that an event's target can bring is marked. When the event ends, no mark may remain.
TEST_F(EventSectorTest, MarksItsTargetsAndTheirLootUntilItEnds) {
    for (const char* item : {"ItemA", "BoxA"}) Define(item, {{"inZezuRoduCount", 0}});
    Context::Root().SetItem("objects.BoxA.tag", "MysteryBox");
    for (const char* inside : {"ItemA", "BoxA"})
        Context::Root().Get<ContextList>("objects.BoxA.contents")->SetItem("NEW", ">!/objects." + std::string(inside));
    for (const auto& [fleet, rank] : {std::pair{"FleetHigh", 9}, {"FleetLow", 2}}) {
        Define(fleet, {{"rank", rank}});
        Context::Root().SetItem("objects." + std::string(fleet) + ".generalLootRedirect.x.type", ">!/objects.BoxA");
    }
    TellSectors(Start(700, 100));
    TellSectors(Start(800, 100));
    const auto marks = [] {
        return Shown(
            "[objects.FleetHigh.ppActivityCount] [objects.FleetLow.ppActivityCount] [objects.ItemA.inZezuRoduCount] [objects.BoxA.inZezuRoduCount]");
    };
    TellSectors("esd,ppt,700,FleetHigh;;Nobody;FleetLow");
    EXPECT_EQ(
        Shown("[nonResidentialSectorThemes.6.targets.0.rank] [nonResidentialSectorThemes.6.targets.1.rank]"), "2 9")
        << "the weakest target must come first";
    EXPECT_EQ(marks(), "1 1 2 2");
    TellSectors("esd,ppt,800,FleetLow");
    TellSectors("esd,ppt,700,FleetLow");
    EXPECT_EQ(marks(), "0 2 2 2");
    TellSectors("esd,end,700");
    TellSectors("esd,end,800");
    EXPECT_EQ(marks(), "0 0 0 0");
}

}  // namespace qd
