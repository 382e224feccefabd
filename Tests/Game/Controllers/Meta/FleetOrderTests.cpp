#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/PlayerFleetsTest.h"
#include <random>

namespace qd {

TEST_F(PlayerFleetsTest, OrdersReachFleetsAtHomeAndOnMaps) {
    EXPECT_TRUE(FleetOrder::Warp({12.9f, -3.7f}, 301).GiveTo(Fleet()));
    EXPECT_TRUE(FleetOrder::Attack("12", "Fleet").GiveTo(Fleet()))
        << "a fleet that is leaving must accept another order";
    EXPECT_TRUE(FleetOrder::Attack("13").GiveTo(Fleet())) << "a newer order must replace the last one";
    EXPECT_EQ(TakeSent(), "ry lf,60,w,12,-3|");
    GoTo("60", 100);
    EXPECT_EQ(TakeSent(), "[100] f 100|");
    TellMap(100, "s,1000");
    Appear(100, "8", "60");
    EXPECT_EQ(TakeSent(), "[100] c 8 a,13|") << "the last order must be sent as soon as the map knows the fleet";
    EXPECT_TRUE(FleetOrder::Move({12.7f, 30}, 100).GiveTo(Fleet()));
    EXPECT_EQ(TakeSent(), "[100] c 8 m,12,30,100|");

    GoTo("60", 200);
    EXPECT_TRUE(FleetOrder::Guard("14").GiveTo(Fleet()));
    TakeSent();
    GoTo("60", 0);
    EXPECT_EQ(TakeSent(), "ry lf,60,g,14|[200] x|")
        << "an order that didn't reach the fleet in time must be given with a new launch";
    GoTo("60", 200);
    GoTo("60", 0);
    TakeSent();
    EXPECT_TRUE(FleetOrder::Launch().GiveTo(Fleet()));
    EXPECT_FALSE(FleetOrder::Launch().GiveTo(Fleet())) << "a second tap must not launch the fleet again";
    EXPECT_EQ(TakeSent(), "ry lf,60|");
}

TEST_F(PlayerFleetsTest, AFleetIsShownAsLaunchedBeforeItsMapAnswers) {
    const auto state = [&] { return std::string(Fleet().GetCurrentContextMenuState()); };
    const auto send = [&](int x) { return FleetOrder::Move({x, 5}, 101).GiveTo(Fleet()); };
    EXPECT_TRUE(send(1));
    EXPECT_EQ(state(), "warping") << "a fleet that was just launched must have the menu of a fleet on its way";
    EXPECT_EQ(Shown("[instances.fleet.60.state]"), "deployed");
    Wait(5);
    EXPECT_TRUE(send(2)) << "a new target must be accepted";
    EXPECT_EQ(TakeSent(), "ry lf,60,m,1,5,101|");
    GoTo("60", 101);
    TellMap(101, "s,1000,500");
    TakeSent();
    Appear(101, "8", "60");
    EXPECT_EQ(TakeSent(), "[101] c 8 m,2,5,101|");
    GoTo("60", 0);

    EXPECT_TRUE(send(3));
    EXPECT_TRUE(send(4));
    EXPECT_TRUE(FleetOrder::Recall().GiveTo(Fleet()));
    doors::RootView::BaseComms()->NoteAck();
    EXPECT_EQ(FleetActions::WhyNotRecall(Fleet()), "[/s.fleets_why_way_home]");
    TakeSent();
    GoTo("60", 101);
    TellMap(101, "s,1000,500");
    TakeSent();
    Appear(101, "9", "60");
    EXPECT_EQ(TakeSent(), "") << "an order from before the recall must not be sent";
    GoTo("60", 0);

    EXPECT_TRUE(send(5));
    EXPECT_TRUE(send(6));
    doors::RootView::OnActionDenied.Raise("60", "fleetmass");
    EXPECT_EQ(state() + Shown("[instances.fleet.60.state]"), "dockedready")
        << "a fleet whose launch was refused must be back at home";
    TakeSent();
    EXPECT_TRUE(send(7));
    EXPECT_EQ(TakeSent(), "ry lf,60,m,7,5,101|");

    EXPECT_TRUE(send(8));
    for (int i = 0; i < 11; ++i) Wait(1);
    EXPECT_EQ(state(), "warping") << "the fleet must count as launched while the order may still arrive";
    doors::RootView::BaseComms()->NoteAck();
    EXPECT_EQ(state(), "docked") << "the fleet must be at home again if the server has done nothing";
    GoTo("60", 101);
    TellMap(101, "s,1000,500");
    TakeSent();
    Appear(101, "10", "60");
    EXPECT_EQ(TakeSent(), "[101] c 10 m,8,5,101|") << "the last order must be sent if the fleet was launched after all";
}

TEST_F(PlayerFleetsTest, EachMapIsFollowedOnceWhileAFleetIsThere) {
    GoTo("60", 100);
    GoTo("61", 100);
    GoTo("62", 203);
    EXPECT_EQ(TakeSent(), "[100] f 100|[203] f 203|");
    GoTo("60", 0);
    EXPECT_EQ(TakeSent(), "");
    GoTo("61", 203);
    EXPECT_EQ(TakeSent(), "[100] x|");
    Maps->DisconnectAllMetaMaps();  // the connection has broken and was made again
    TakeSent();
    Frame();
    EXPECT_EQ(TakeSent(), "[203] f 203|");
}

// The base and the map send the state of a fleet in any order. The client must show what the map says, or the base if
// the fleet is on no known map. The number of battles must be right, too.
TEST_F(PlayerFleetsTest, AFleetsStateIsRightInAnyOrderOfMessages) {
    const Ref<MetaConnectionHandle> watched[] = {
        Maps->ConnectMeta(100, MetaConnectionType::Spectator), Maps->ConnectMeta(200, MetaConnectionType::Spectator)};
    for (const int map : {100, 200}) TellMap(map, "s,1000");

    struct Object {
        bool IsThere = false, Fights = false;
    };

    struct Model {
        std::map<int, Object> On;
        int Map = 0, Joined = 0;
        std::string State = "ready";
        bool Fights = false;
    } model[3];

    std::mt19937 random(7);
    const auto pick = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int step = 0; step < 3000; ++step) {
        const int index = pick(3), map = pick(2) * 100 + 100;
        const std::string id = std::to_string(60 + index), object = std::to_string(index + 1);
        Model& fleet = model[index];
        Object& there = fleet.On[map];
        switch (pick(7)) {
            case 0:
            case 1:
                Set(id, "meta", fleet.Map = pick(3) * 100);
                if (fleet.Joined != fleet.Map) fleet.Joined = 0;
                fleet.Fights &= fleet.Map != 0;
                break;
            case 2: Set(id, "state", fleet.State = pick(2) ? "ready" : "deployed"); break;
            case 3:  // may already exist, and is replaced then
                for (const std::string& line :
                    {"t," + object + ",Fleet", "ac," + object + ",5000," + id + ",x,0,p", "end," + object})
                    TellMap(map, line);
                there = {true, false};
                if (fleet.Joined == map) fleet.Joined = 0;
                break;
            case 4:
            case 5:
                if (!there.IsThere) break;
                there.Fights = !there.Fights;
                TellMap(map, (there.Fights ? "ba," : "bc,") + object + ",b" + object);
                if (fleet.Joined == map) fleet.Fights = there.Fights;
                break;
            default:
                TellMap(map, "r," + object);
                there = {};
                if (fleet.Joined == map) fleet.Joined = 0;
        }
        if (pick(3) > 0) continue;
        Frame();
        int fights = 0;
        for (int i = 0; i < 3; ++i) {
            Model& each = model[i];
            if (each.Map != 0 && each.On[each.Map].IsThere) {
                each.Joined = each.Map;
                each.Fights = each.On[each.Map].Fights;
            }
            fights += each.Fights;
            const std::string node = "instances.fleet." + std::to_string(60 + i);
            std::string state = each.State;
            if (each.Joined != 0) state = each.Fights ? "battle" : "idle";
            ASSERT_EQ(Shown("[" + node + ".state] [" + node + ".activity.type] [" + node + ".mapId]"),
                state + (each.Joined != 0 && each.Fights ? " battle " : " idle ") + std::to_string(each.Map))
                << "step " << step << ", fleet " << i;
            ASSERT_EQ(Fleet(std::to_string(60 + i)).FleetInCombat(), each.Fights) << step;
        }
        ASSERT_EQ(Fights->Running, fights) << step;
        ASSERT_EQ(Fleets->FoughtWithin(0), fights > 0);
    }
    for (const auto& handle : watched) handle->Dispose();
}

// The server can send a known fleet as a new one. If the player has chosen it, it must stay chosen and accept orders.
TEST_F(PlayerFleetsTest, AFleetSentAgainStaysSelectedAndAcceptsOrders) {
    const auto tellAnew = [&](const char* state, int map) {
        for (const char* line : {"t,60,Fleet", "e,60,0,160"}) Tell(line);
        Set("60", "state", state);
        Set("60", "launch", 1);
        Set("60", "mass", 1);
        Set("60", "meta", map);
        Frame();
        EXPECT_EQ(Fleets->ProxyFleets().size(), 3u);
        EXPECT_EQ(Fleets->CurrentSelectedFleet(), &Fleet());
        TakeSent();
    };
    Fleets->SelectFleet("60");
    tellAnew("ready", 0);
    EXPECT_TRUE(FleetOrder::Attack("12").GiveTo(Fleet()));
    EXPECT_EQ(TakeSent(), "ry lf,60,a,12|");

    GoTo("60", 100);
    TellMap(100, "s,1000");
    Appear(100, "8", "60");
    tellAnew("deployed", 100);
    EXPECT_TRUE(FleetOrder::Attack("13").GiveTo(Fleet()));
    EXPECT_EQ(TakeSent(), "[100] c 8 a,13|");
}

// Each button of a fleet's menu must send the order in its row, or none. Asking whether an order is possible must send
// nothing.
TEST_F(PlayerFleetsTest, EachMenuButtonSendsItsOrder) {
    using enum ContextButton;

    static const struct {
        const char* What;
        int Map;
        std::vector<const char*> Lines;
        const char* Menu;
        std::map<ContextButton, const char*> Orders;
    } ROWS[] = {
        // clang-format off
        {"at home", 0, {}, "docked", {{Launch, "ry lf,60|"}}},
        {"on its way", 100, {}, "warping", {{Recall, "c 60 rc|"}}},
        {"in a sector", 100, {"av,8,1,0,5,0,0"}, "normal_sector", {{Recall, "[100] c 8 rc|"}}},
        {"on a planet", 101, {"av,8,1,0,5,0,0"}, "normal", {{Recall, "[101] c 8 rc|"}, {Leave_Planet, "[101] c 8 ps|"}}},
        {"in a battle", 101, {"av,8,1,0,5,0,0", "ba,8,b1"}, "battle", {}},
        {"destroyed", 101, {"av,8,0,0,5,0,0"}, "destroyed", {{Recall, "[101] c 8 rc|"}}},
        // clang-format on
        {"it escorts another fleet", 100, {"av,8,1,0,5,0,0", "ea,8,5000;61;60;5000,3"}, "normal_sector_escort",
            {{Recall, "[100] c 8 rc|"}, {Disband_Escort, "[100] c 8 s|"}}},
        {"another fleet escorts it", 100, {"av,8,1,0,5,0,0", "ea,8,5000;60;61;5000,3"}, "normal_sector_escort",
            {{Recall, "[100] c 8 rc|"}, {Disband_Escort, "[100] c 8 de|"}}},
    };

    for (const auto& row : ROWS) {
        GoTo("60", row.Map);
        TellMap(row.Map, row.Map == 101 ? "s,1000,500" : "s,1000");
        if (!row.Lines.empty()) Appear(row.Map, "8", "60");
        for (const char* line : row.Lines) Maps->Dispatch(Split(line, ','), row.Map);
        EXPECT_EQ(Fleet().GetCurrentContextMenuState(), row.Menu) << row.What;
        for (const ContextButton button : {Recall, Recall_Wait_Repair, Leave_Planet, Disband_Escort, Launch}) {
            TakeSent();
            const auto order = row.Orders.find(button);
            EXPECT_EQ(FleetActions::OrderOf(Fleet(), button).has_value(), order != row.Orders.end())
                << row.What << ", button " << static_cast<int>(button);
            EXPECT_EQ(TakeSent(), "");
            EXPECT_TRUE(FleetActions::Press(Fleet(), button));
            EXPECT_EQ(TakeSent(), order == row.Orders.end() ? "" : order->second)
                << row.What << ", button " << static_cast<int>(button);
        }
        GoTo("60", 0);
    }
    EXPECT_FALSE(FleetActions::Press(Fleet(), Info));
}

// A map's server doesn't confirm orders. So the client asks for an acknowledgement before and after each order. FIRST
// and LAST stand for these two answers.
TEST_F(PlayerFleetsTest, ALostOrderIsNoticed) {
    GoTo("60", 101);
    GoTo("61", 101);
    TellMap(101, "s,1000,500");
    Appear(101, "8", "60");
    Appear(101, "9", "61");
    const auto hear = [&](int map, std::string_view lines) {
        SectorGatewayConnection& comms = *doors::RootView::SectorComms();
        for (const std::string_view line : Split(lines, ' ')) {
            const int ackNumber = comms.LastAckRequest() - int{line == "FIRST"};
            if (line == "FIRST" || line == "LAST")
                comms.Dispatch(fmt::format("lbrd,{0},all:5000:{1}:{1},0", map, ackNumber), map);
            else if (!line.empty()) Maps->Dispatch(Split(line, ','), map);
        }
    };
    const std::string flies = "m,8,100,100,200,100,0,60000,60000";
    const FleetOrder go = FleetOrder::Move({200, 100}, 101);
    const struct {
        const char* What;
        FleetOrder Order;
        std::string Told;
        bool IsAwaited;
    } ROWS[] = {
        {"no answer has come", go, "", true},
        {"the order was lost", go, "FIRST LAST", true},
        {"a message from before the order", go, "i,8,100,100,0 FIRST LAST", true},
        {"the fleet obeys", go, "FIRST " + flies + " LAST", false},
        {"the fleet obeys late", FleetOrder::Move({300, 100}, 101), "FIRST LAST " + flies, false},
        {"the same order again", FleetOrder::Move({300, 100}, 101), "FIRST LAST", false},
        {"the same order after a fight", FleetOrder::Move({300, 100}, 101), "ba,8,b1 bc,8,b1 FIRST LAST", true},
        {"the fleet is already there", FleetOrder::Move({100, 100}, 101), "FIRST LAST", false},
        {"its escort stays", FleetOrder::DisbandEscort(), "ea,9,5000;60;61;5000,3 FIRST av,8,1,0,5,0,0 LAST", true},
        {"its escort leaves", FleetOrder::DisbandEscort(), "FIRST ea,9,5000;60;61;5000,0 LAST", false},
        {"called back during a warp", FleetOrder::Recall(), "FIRST LAST", false},
    };
    for (const auto& row : ROWS) {
        if (row.Order.IsRecall()) TellMap(101, "wo,8,100,0,5000,0,0,0,0");
        EXPECT_TRUE(row.Order.GiveTo(Fleet())) << row.What;
        hear(101, row.Told);
        EXPECT_EQ(Fleet().AwaitsAnswer(), row.IsAwaited) << row.What;
    }
    TellMap(101, "r,8");
    GoTo("60", 100);
    TellMap(100, "s,1000");
    Appear(100, "7", "60");
    EXPECT_TRUE(Fleet().AwaitsAnswer()) << "a fleet that was called back during its warp must answer after its arrival";
    hear(100, "LAST");
    EXPECT_TRUE(Fleet().AwaitsAnswer()) << "a fleet that stays where it arrived hasn't obeyed yet";
    TellMap(100, "m,7,100,100,200,100,0,60000,60000");
    EXPECT_FALSE(Fleet().AwaitsAnswer());

    EXPECT_TRUE(go.GiveTo(Fleet()));
    TellMap(100, "r,7");
    Appear(100, "7", "60");
    EXPECT_EQ(Fleet().OrderTracker().LastOrder(), "")
        << "no order counts as obeyed if its map closed before the answer";

    TellMap(100, "r,7");
    Fleet().OrderTracker().SetLastOrder(FleetOrder::Warp(700).OnMap());
    EXPECT_TRUE(Fleet().CallBack());
    EXPECT_TRUE(Fleet().AwaitsAnswer());
    for (int i = 0; i < 5; ++i) doors::RootView::BaseComms()->NoteAck();
    EXPECT_FALSE(Fleet().AwaitsAnswer());
    EXPECT_EQ(Fleet().OrderTracker().LastOrder(), "") << "no order counts as obeyed before a map has confirmed it";
    doors::RootView::OnFullBaseDataLoaded.Raise();
}

// There are fights at an asteroid field. After a fight, only a fleet that was mining there before may go on mining.
TEST_F(PlayerFleetsTest, OnlyMiningFleetsGoOnMiningAfterABattle) {
    Define("Field", {{"tag", "Asteroid"}});
    GoTo("60", 101);
    for (const char* line : {"s,1000,500", "t,5,Field", "p,5,100,100", "end,5"}) TellMap(101, line);
    Appear(101, "8", "60");
    const struct {
        FleetOrder Order;
        bool Digs;
    } ROWS[] = {{FleetOrder::Move({100, 100}, 101), true}, {FleetOrder::Attack("12"), false}};
    for (const auto& [order, digs] : ROWS) {
        EXPECT_TRUE(order.GiveTo(Fleet()));
        SectorGatewayConnection& comms = *doors::RootView::SectorComms();
        comms.Dispatch(fmt::format("lbrd,101,all:5000:{0}:{0},0", comms.LastAckRequest()), 101);
        for (const char* line : {"i,8,100,100,0", "ba,8,b1", "bc,8,b1"}) TellMap(101, line);
        EXPECT_EQ(Fleet().IsDigging(), digs) << order.OnMap();
    }
}

// Only the map's server reports that a repair was handled. The base's server doesn't know the order.
TEST_F(PlayerFleetsTest, ARepairOnAMapIsPaidOnce) {
    GoTo("60", 101);
    TellMap(101, "s,1000,500");
    Appear(101, "8", "60");
    TakeSent();
    const auto repair = [&] {
        return PendingOrder::Send(
            "[/instances.base.60.metaRepairCost]", [] { doors::RootView::SectorComms()->RepairMeta(101, "8"); });
    };
    const auto receive = [] {
        for (int i = 0; i < 5; ++i) doors::RootView::BaseComms()->NoteAck();
    };
    Set("60", "metaRepairCost", 5);
    EXPECT_TRUE(repair());
    receive();
    for (int i = 0; i <= PendingOrder::TIMEOUT; ++i) Wait(1);
    receive();
    EXPECT_FALSE(repair()) << "the repair must not be ordered again while the first order may still arrive";
    EXPECT_EQ(TakeSent(), "[101] c 8 mf|");
    Set("60", "metaRepairCost", 0);
    doors::RootView::OnBaseChanged.Raise();
    EXPECT_TRUE(repair()) << "a fleet that was damaged again must be repaired again";
    receive();
    for (int i = 0; i <= PendingOrder::TIMEOUT; ++i) Wait(1);
    const int ackNumber = doors::RootView::SectorComms()->LastAckRequest();
    doors::RootView::SectorComms()->Dispatch(fmt::format("lbrd,101,all:5000:{0}:{0},0", ackNumber), 101);
    receive();
    EXPECT_TRUE(repair()) << "a new repair must be possible once the map has dropped the last order";
    doors::RootView::OnFullBaseDataLoaded.Raise();
}

// A fleet that is already on its way home can't be called back again, even if it returns by itself. If the order was
// lost, it can be given again.
TEST_F(PlayerFleetsTest, AFleetIsCalledBackOnlyOnce) {
    Define("Base", {{"tag", "Base"}});
    GoTo("60", 101);
    for (const char* line : {"s,1000,500", "t,5,Base", "ac,5,400,100,5000"}) TellMap(101, line);
    Appear(101, "8", "60");
    const struct {
        const char *What, *Line;
        std::optional<FleetOrder> Order;
        double Seconds;
        const char* Why;
    } ROWS[] = {
        {"the fleet doesn't move", "", {}, 0, ""},
        {"the fleet was called back", "", FleetOrder::Recall(), 0, "[/s.fleets_why_way_home]"},
        {"the recall was never answered", "", {}, 11, ""},
        {"the fleet has another order", "", FleetOrder::Move({9, 9}, 101), 0, ""},
        {"the fleet flies elsewhere", "m,8,100,100,200,100,0,60000,60000", {}, 0, ""},
        {"the fleet flies home by itself", "m,8,100,100,400,100,0,60000,60000", {}, 0, "[/s.fleets_why_way_home]"},
        {"the fleet is fighting on its way", "ba,8,b1", {}, 0, "[/s.fleets_why_fights]"},
    };
    for (const auto& row : ROWS) {
        if (*row.Line) TellMap(101, row.Line);
        if (row.Order) {
            EXPECT_TRUE(row.Order->GiveTo(Fleet()));
        }
        Wait(row.Seconds);
        EXPECT_EQ(FleetActions::WhyNotRecall(Fleet()), row.Why) << row.What;
    }
    GoTo("60", 0);
    EXPECT_EQ(FleetActions::WhyNotRecall(Fleet()), "[/s.fleets_why_home]");
}

// ---- Escorts ----

TEST_F(PlayerFleetsTest, BothFleetsOfAnEscortShowIt) {
    GoTo("60", 100);
    GoTo("61", 100);
    TellMap(100, "s,1000");
    Appear(100, "1", "60");
    Appear(100, "2", "61");
    const auto shown = [&](const char* id) {
        const std::string fleet = "[instances.fleet." + std::string(id);
        return Shown(fleet + ".escortGroup.id]/" + fleet + ".escort.state]/" + fleet + ".escort.isTarget]");
    };

    static const struct {
        const char* Line;
        const char *Of60, *Of61;
    } ROWS[] = {
        {"ea,2,5000;60;61;5000,1", "/0/0", "/1/0"},  // the other fleet is only asked to escort this one
        {"ea,2,5000;60;61;5000,3", "5000:60/3/1", "5000:60/3/0"},
        {"ea,9,7000;60;4;5000,3", "5000:60/3/1", "5000:60/3/0"},  // another player's fleet joins as an escort
        {"ea,2,5000;60;61;5000,0", "5000:60/3/1", "/0/0"},
        {"ea,9,7000;60;4;5000,0", "/0/0", "/0/0"},
        {"ea,9,7000;5;4;7000,3", "/0/0", "/0/0"},  // none of these fleets belongs to the player
        {"ee,1,0", "5000:60/3/1", "/0/0"},         // the fleet has an escort, but the server hasn't said which one
        {"ee,1,1", "/0/0", "/0/0"},
        {"ea,2,5000;60;61;5000,3", "5000:60/3/1", "5000:60/3/0"},
    };

    Context::Root().SetItem("static.emptyEscort.id", "");
    for (const auto& row : ROWS) {
        Maps->Dispatch(Split(row.Line, ','), 100);
        EXPECT_EQ(shown("60") + " " + shown("61"), row.Of60 + std::string(" ") + row.Of61) << row.Line;
    }
    EXPECT_TRUE(FleetEscorts::IsPlayerEscorting("5000", 60));
    GoTo("60", 0);
    EXPECT_EQ(shown("60") + " " + shown("61"), "/0/0 /0/0") << "a fleet at home must have no escort";
    EXPECT_EQ(Context::Root().Exists("escorts.5000:60"), nullptr);
}

TEST_F(PlayerFleetsTest, ExplainsWhyAFleetCannotEscortAnother) {
    GoTo("60", 100);
    GoTo("61", 100);
    GoTo("62", 200);
    TellMap(100, "s,1000");
    TellMap(200, "s,1000");
    Appear(100, "1", "60");
    Appear(100, "2", "61");
    Appear(200, "3", "62");
    Appear(100, "4", "1", "7000");
    const auto object = [&](const char* id, int map = 100) {
        return Maps->Find(map)->FindObj<MetaObjectController>(id);
    };
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), nullptr), "fedoe");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), object("4")), "feit") << "a stranger's fleet can't be escorted";
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), object("1")), "fes");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), object("3", 200)), "fedm");
    TellMap(100, "gb,2,100:9");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), object("2")), "fegb");
    TellMap(100, "gb,2,0");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet(), object("2")), "");
    Fleets->SelectFleet("60");
    EXPECT_TRUE(FleetActions::Press(Fleet(), ContextButton::Escort));
    EXPECT_EQ(Shown("[hud.hasPendingEscort]"), "1");
    TakeSent();
    FleetActions::EscortWithSelected(object("2"));
    EXPECT_EQ(TakeSent() + Shown("[hud.hasPendingEscort]"), "[100] c 1 e,2|0");
    Maps->Dispatch(Split("ea,1,5000;61;60;5000,3", ','), 100);
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet("62"), object("1")), "fedm");
    GoTo("62", 0);
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet("62"), object("1")), "fece");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet("62"), object("2")), "feae");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet("61"), object("1")), "febe");
    TellMap(100, "av,2,0,0,5,0,0");
    EXPECT_EQ(FleetActions::WhyNotEscort(Fleet("62"), object("2")), "fetd");
}

// ---- Other messages from a fleet's map ----

TEST_F(PlayerFleetsTest, ModifiersEndInTimeOrWhenTheFleetLeavesItsMap) {
    GoTo("60", 100);
    TellMap(100, "s,1000");
    for (const char* line : {"t,1,Fleet", "ac,1,5000,60,x,0,p", "bfs,1,0|Fast|30;0|Strong|-1;0|Odd;|;0|No|x", "end,1"})
        TellMap(100, line);
    Frame();
    const auto shown = [&] {
        return Shown("[instances.fleet.60.modifiers.Fast.rem] [instances.fleet.60.modifiers.Strong.rem]");
    };
    Context::Root().SetItem("static.emptyModifier.rem", 0);
    Wait(10);
    EXPECT_EQ(shown(), "20 10") << "modifiers must count even if they came before the rest of the fleet's data";
    Wait(25);
    EXPECT_EQ(shown(), "0 10");
    TellMap(100, "r,1");
    EXPECT_EQ(shown(), "0 0");
}

// ---- Kinds of fleets that only the server defines ----

struct Asker : Disposable {
    void Take(std::string_view name) { Got += std::string(name) + " "; }

    std::string Got;
};

TEST_F(PlayerFleetsTest, UnknownTemplatesAreRequestedTogetherOrGetDefaults) {
    const auto asker = New<Asker>();
    const Ref<FleetTemplateManager::Loaded> call = FleetTemplateManager::Loaded::Make<&Asker::Take>(asker.Get());
    const auto ask = [&](const std::string& name) { Fleets->TemplateManager().RequestFleetTemplate(name, call); };
    Define("Known", {{"rank", 3}});
    Define("FleetTemplateAsteroid0001", {{"rank", 7}});
    ask("p");
    ask("Known");
    EXPECT_EQ(std::exchange(asker->Got, {}), "p Known ");
    for (int i = 1; i <= 11; ++i) ask("New" + std::to_string(i));
    ask("New11");
    Frame();
    EXPECT_EQ(TakeSent(), "") << "templates must not be requested while no event can answer";
    Define("Peak", {{"tag", "ZezuRodu"}});
    Tell("t,90,Peak");
    TakeSent();
    Frame();
    const std::string sent = TakeSent();
    const auto first = sent.find("gft,") + 4;
    const int id = std::stoi(sent.substr(first));
    EXPECT_EQ(sent,
        "c 90 gft," + std::to_string(id) + ",New1:New2:New3:New4:New5:New6:New7:New8:New9:New10|c 90 gft,"
            + std::to_string(id + 1) + ",New11|");
    Define("New11", {{"rank", 11}});
    Fleets->TemplateManager().OnRequestResponse(id + 1);
    EXPECT_EQ(std::exchange(asker->Got, {}), "New11 New11 ");
    Wait(6);
    Frame();
    EXPECT_EQ(std::exchange(asker->Got, {}), "New1 New2 New3 New4 New5 New6 New7 New8 New9 New10 ");
    EXPECT_EQ(Shown("[objects.New1.rank]"), "7") << "the default value must be used if the server doesn't answer";
    Fleets->TemplateManager().OnRequestResponse(id);
    EXPECT_EQ(asker->Got, "") << "a late answer must not be passed on";
}

// The player returns while an event is going on. A tagged kind of fleet must be recognised as soon as the server
// describes it.
TEST_F(PlayerFleetsTest, ATaggedFleetIsRecognisedOnceItsTemplateArrives) {
    for (const char* type : {"BookmarkTag", "ZezuRodu"}) Define(type, {{"tag", type}});
    Tell("t,90,ZezuRodu");
    Tell("t,41,BookmarkTag");
    TakeSent();
    Set("41", "obj", "Raid7");
    Frame();
    const std::string sent = TakeSent(), start = "c 90 gft,";
    ASSERT_TRUE(sent.starts_with(start) && sent.ends_with(",Raid7|")) << sent;
    Define("Raid7", {{"tag", "FleetTemplate"}, {"rank", 7}, {"name", "Raiders"}});
    Tell("v,90,gft," + sent.substr(start.size(), sent.find(',', start.size()) - start.size()));
    EXPECT_EQ(Base->FindObj<BookmarkTagController>("41")->Type() + Shown(" [instances.base.41.name]"), "Raid7 Raiders");
}

// Events and sectors can name kinds of fleets before the server has described them.
TEST_F(PlayerFleetsTest, TargetsAreListedOnceTheirTemplatesArrive) {
    Define("ZezuRodu", {{"tag", "ZezuRodu"}});
    Define("Hunt", {{"tag", "DestroyCargoEvent"}});
    Define("FleetTemplateAsteroid0001", {{"rank", 1}});
    Define("Known", {{"tag", "FleetTemplate"}, {"rank", 8}});
    Tell("t,90,ZezuRodu");
    Tell("t,41,Hunt");
    Tell("v,90,ppa,A");
    const auto sectors = New<NonResidentialSectorController>(*Base);
    sectors->Dispatch(Split("esd,base,700,100,FALSE,look,True,enabled,Rift,,true,act,loot,text,Gate", ','));
    TakeSent();
    Set("41", "targetList", "Known;Raid7;Nobody");
    Tell("v,41,bsfpp,Siege,50,9");
    Tell("v,90,ppt,A,Known;Raid7;Nobody");
    sectors->Dispatch(Split("esd,ppt,700,Known;Raid7;Nobody", ','));
    const auto shown = [] {
        std::string all;
        for (const std::string list : {"instances.base.41", "instances.base.90.act.A", "nonResidentialSectorThemes.6"})
            all += Shown("[" + list + ".targets.0.rank][" + list + ".targets.1.rank][" + list + ".targets.2.rank] ");
        return all + Shown("[instances.base.41.base_siege]");
    };
    const std::string before = shown();
    EXPECT_EQ(before.find('7'), before.npos) << before;
    Frame();
    const std::string sent = TakeSent(), start = "c 90 gft,";
    ASSERT_TRUE(sent.starts_with(start) && sent.ends_with(",Raid7:Nobody:Siege|")) << sent;
    for (const char* type : {"Raid7", "Siege"}) Define(type, {{"tag", "FleetTemplate"}, {"rank", 7}});
    Tell("v,90,gft," + sent.substr(start.size(), sent.find(',', start.size()) - start.size()));
    EXPECT_EQ(shown(), "78  78  78  Siege") << "the weakest target must come first, and unknown ones must be left out";
}

}  // namespace qd
