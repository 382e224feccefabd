// Tests which orders a fleet can get, and the numbers for bonuses, commanders and formations.
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FormationPositionMap.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Fleets/CommanderRules.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/UIControllers/Fleets/StackingBonusesController.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct FleetRuleTest : BaseTest {
    FleetRuleTest() {
        doors::RootView::Base.SetObject(Base.Get());
        Define("HullA", {{"tag", "Hull"}, {"hullCategory", "frigate"}, {"maxMass", 500}});
        Define("EmptyHull", {{"tag", "Hull"}});
        Define("Fleet", {{"tag", "Fleet"}});
        Define("RepairYardA", {{"tag", "RepairYard"}});
        Define("FactoryA", {{"tag", "ShipFactory"}});
        for (const char* line : {"t,31,RepairYardA", "t,32,FactoryA", "t,12,EmptyHull", "t,60,Fleet", "t,50,HullA",
                 "t,51,HullA", "e,60,0,50", "e,60,1,12"})
            EXPECT_EQ(Tell(line), "taken") << line;
        Set("31", "maxFleetMass", 1000);
        for (const char* id : {"31", "32"}) Set(id, "health", 1.f), Set(id, "powered", 1);
        for (const char* id : {"50", "51"}) Set(id, "health", 1.f), Set(id, "mass", 100);
        Set("60", "mass", 100.f);
    }

    ~FleetRuleTest() override { doors::RootView::Base.Clear(); }

    BaseFleetController& Fleet() const { return *Base->FindObj<BaseFleetController>("60"); }

    BaseShipController& Ship(const char* id = "50") const { return *Base->FindObj<BaseShipController>(id); }
};

std::string TextOf(const FleetOrders& orders) {
    std::string text;
    const auto add = [&](bool isShown, bool isPossible, const char* word) {
        if (isShown) (text += isPossible ? "" : "-") += std::string(word) + " ";
    };
    add(orders.CanLaunch, true, "launch");
    add(orders.ShowsRepair, orders.CanRepair, "repair");
    add(orders.IsRepairing, true, "finish");
    add(orders.CanRecall, true, "recall");
    return text;
}

}  // namespace

TEST_F(FleetRuleTest, AFleetOffersOnlyPossibleOrders) {
    static const struct {
        const char* State;
        int Launch;
        const char* Yard;  // what the repair yard is doing
        const char* Orders;
        float YardHealth = 1;
        int YardPower = 1;
    } ROWS[] = {
        {"ready", 1, "", "launch "},
        {"ready", 0, "", ""},
        {"damaged", 0, "", "repair "},
        {"damaged", 1, "", "launch repair "},
        {"damaged", 0, "repairfleet", "-repair "},
        {"damaged", 0, "repair", "-repair "},
        {"damaged", 0, "", "-repair ", 0.5f},
        {"damaged", 0, "", "-repair ", 1, 0},
        {"repairing", 0, "repairfleet", "finish "},
        {"deployed", 0, "", "recall "},
        {"docking", 0, "", ""},
        {"customcombat", 0, "", ""},
    };

    for (const auto& row : ROWS) {
        for (const char* ended : {"repairfleet", "repair"}) Tell("ac,31," + std::string(ended));
        if (*row.Yard) Tell(fmt::format("a,31,{},0,60,0", row.Yard));
        Set("60", "state", row.State);
        Set("60", "launch", row.Launch);
        Set("31", "health", row.YardHealth);
        Set("31", "powered", row.YardPower);
        EXPECT_EQ(TextOf(FleetOrders::Of(Fleet())), row.Orders)
            << row.State << (row.Launch ? ", may be launched" : "") << ", the yard: " << row.Yard << row.YardHealth;
    }
    for (const char* id : {"50", "12"})
        Tell("e,60,0," + std::string(id)), Set("60", "state", "ready"), Set("60", "launch", 1);
    EXPECT_EQ(TextOf(FleetOrders::Of(Fleet())), "")
        << "a fleet without ships must offer no orders, whatever the server says";
    Set("60", "state", "deployed");
    EXPECT_EQ(TextOf(FleetOrders::Of(Fleet())), "recall ") << "an empty fleet that is away must be able to return";
}

TEST_F(FleetRuleTest, AShipOffersOnlyPossibleOrders) {
    static const struct {
        const char* Fleet;
        float Health;
        const char* Factory;
        float FactoryHealth;
        int IsHeavy;
        const char* Orders;
    } ROWS[] = {
        {"ready", 1, "", 1, 0, "move refit recycle "},
        {"ready", 0.5f, "", 1, 0, "move "},
        {"deployed", 1, "", 1, 0, ""},
        {"repairing", 0.5f, "", 1, 0, ""},
        {"ready", 1, "conship", 1, 0, "move recycle "},
        {"ready", 1, "conship", 1, 1, "move refit recycle "},
        {"ready", 1, "", 0.5f, 0, "move recycle "},
        {"ready", 1, "repair", 1, 1, "move recycle "},
    };

    std::string work;
    for (const auto& row : ROWS) {
        if (!work.empty()) Tell("ac,32," + work);
        work = row.Factory;
        if (!work.empty()) Tell("a,32," + work + ",0,60,0");
        Set("32", "health", row.FactoryHealth);
        Set("60", "state", row.Fleet);
        Set("50", "health", row.Health);
        Context::Root().SetItem("instances.base.50.isOverweight", row.IsHeavy);
        const ShipOrders orders = ShipOrders::Of(Ship());
        EXPECT_EQ(WhyNoWorkOn(Ship()).empty(), orders.CanMove && row.Health == 1) << row.Fleet << row.Health;
        EXPECT_EQ(std::string(orders.CanMove ? "move " : "") + (orders.CanRefit ? "refit " : "")
                + (orders.CanRecycle ? "recycle " : ""),
            row.Orders)
            << "fleet " << row.Fleet << ", health " << row.Health << ", factory " << row.Factory << " "
            << row.FactoryHealth;
        const bool isDamaged = row.FactoryHealth < 1 || work == "repair";
        EXPECT_EQ(WhyNoRefit(&Ship()) == "[/s.fleets_why_factory_damaged]", isDamaged) << work << row.FactoryHealth;
    }
    Ship().SetInFactory(true);
    EXPECT_TRUE(ShipOrders::Of(Ship()).IsInFactory);
}

TEST_F(FleetRuleTest, FleetsAreListedInOrderWithTheirStates) {
    const Ref<FleetManager> fleets = New<FleetManager>(*Base);
    for (const char* line : {"t,100,Fleet", "t,9,Fleet"}) Tell(line);
    std::string ids;
    for (const Ref<ProxyFleet>& fleet : fleets->ProxyFleets()) ids += fleet->Id() + " ";
    EXPECT_EQ(ids, "9 100 ");
    EXPECT_EQ(fleets->GetFleetFromIndex(1)->Id(), "9");
    EXPECT_EQ(fleets->GetFleetFromIndex(3), nullptr);
    const Ref<ProxyFleet> fleet = fleets->GetFleetFromBaseId("9");
    Set("9", "state", "ready");
    EXPECT_EQ(fleet->GetSimpleState(), "empty");
    Tell("e,9,0,51");

    static const struct {
        const char* State;
        float Health;
        const char *Simple, *Menu;
    } ROWS[] = {
        {"ready", 1, "docked", "docked"},
        {"damaged", 0.5f, "dockedanddestroyed", "dockedanddamaged"},
        {"repairing", 0.5f, "repairing", "repairing"},
        {"deployed", 1, "normal", "warping"},
        {"deployed", 0.5f, "destroyed", "warping"},
        {"customcombat", 1, "battle", "battle"},
        {"battle_sp", 1, "battle_sp", "docked"},
    };

    for (const auto& row : ROWS) {
        Set("9", "state", row.State);
        Set("9", "health", row.Health);
        EXPECT_EQ(fleet->GetSimpleState(), row.Simple) << row.State;
        EXPECT_EQ(fleet->GetCurrentContextMenuState(), row.Menu) << row.State;
    }
    Set("9", "name", "Red");
    EXPECT_EQ(Shown("[instances.fleet.9.name]"), "Red") << "the fleet must have the name that the base knows";
    fleets->SelectFleet("9");
    EXPECT_EQ(Shown("[hud.currentSelectedFleet.name]"), "Red");

    static bool isAttacked;
    doors::RootView::BaseInCombat.SetFunction<[] { return isAttacked; }>();
    Set("9", "state", "ready");
    for (const bool begins : {true, false}) {
        isAttacked = begins;
        doors::RootView::OnBaseCombatStateChanged.Raise(begins);
        EXPECT_EQ(fleets->CurrentSelectedFleet(), begins ? nullptr : fleet.Get());
        fleets->EnsureNonEmptyFleetSelected();  // as if the player opened a map
        EXPECT_EQ(fleets->CurrentSelectedFleet(), begins ? nullptr : fleet.Get());
    }
    doors::RootView::BaseInCombat.Clear();
    Tell("v,9,d");
    Base->FindObj("9") ? Base->FindObj("9")->Dispose() : void();
    EXPECT_EQ(fleets->GetFleetFromBaseId("9"), nullptr);
    EXPECT_EQ(fleets->CurrentSelectedFleet(), nullptr);
    fleets->Dispose();
}

// ---- Bonuses that grow with each ship ----

TEST_F(FleetRuleTest, EachShipOfAKindIncreasesItsBonus) {
    Define("EffectA", {{"dps", 5.f}});
    Define("FullA", {{"dps", 10.f}});
    Define("BonusA",
        {{"tag", "StackingBonus"}, {"bonusTag", "pack"}, {"bonusMinStacks", 2}, {"bonusMaxStacks", 4},
            {"bonusEffectContextPath", "dps"}, {"bonusEffectRedirect", ">!/objects.EffectA"},
            {"fullStackBonusRedirect", ">!/objects.FullA"}});
    Context::Root().Get<ContextList>("objects.HullA.stackingBonuses")->SetItem("NEW", ">!/objects.BonusA");
    Context::Root().SetItem("objects.HullA.stackingBonusCounts.BonusA", 1);
    StackingBonusesController bonuses;
    const auto shown = [&] {
        bonuses.SetFleet(Fleet());
        return Shown(
            "[dialog.StackingBonuses.0.activeTally] [dialog.StackingBonuses.0.destroyedTally] [dialog.StackingBonuses.0.value]");
    };
    EXPECT_EQ(shown(), "1 0 0");
    for (int slot = 1; slot < 5; ++slot) {
        const std::string id = ToText(100 + slot);
        Tell("t," + id + ",HullA");
        Set(id, "health", 1.f);
        Tell("e,60," + ToText(slot) + "," + id);
        static const char* const WANTED[] = {"", "2 0 10", "3 0 15", "4 0 30", "5 0 30"};
        EXPECT_EQ(shown(), WANTED[slot]);
    }
    Set("101", "health", 0.f);
    Set("102", "health", 0.f);
    EXPECT_EQ(shown(), "3 2 15") << "destroyed ships must be counted separately";
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.StackingBonuses.count", 0), 1)
        << "the list must be made anew each time";
}

// ---- Commanders ----

TEST_F(FleetRuleTest, ACommandersBonusGrowsWithTheLevel) {
    static const struct {
        const char* Graph;
        int Level;
        float Multiplier;
    } ROWS[] = {{"1:100,10:200", 5, 144.444f}, {"1:100:C,10:200", 5, 100}, {"1:100,10:200", 12, 200},
        {"1:100,10:200", 0, -1}, {"", 3, 1}, {"5:2", 4, -1}, {"5:2", 5, 2}, {"broken,1:3", 1, 3}};

    for (const auto& row : ROWS)
        EXPECT_NEAR(CommanderRules::MultiplierAt(row.Graph, row.Level).value_or(-1), row.Multiplier, 0.01f)
            << row.Graph << " at " << row.Level;
}

TEST_F(FleetRuleTest, EachBonusOfACommanderHasANumber) {
    static const struct {
        const char* Raised;
        ContextValue By;
        const char* Effect;
    } ROWS[] = {{"passiveBonus_dpsBoost", 0.01f, "+3.0%"}, {"passiveBonus_bonusDmg_carrier", 0.05f, "+15%"},
        {"passiveBonus_repairTime", -0.01f, "-3.0%"}, {"passiveBonus_shieldBoostAdditive", 40, "+120"},
        {"passiveBonus_boost.spec", 0.1f, "+30%"}, {"mass", 5, ""}};

    for (const auto& row : ROWS) {
        const std::string type = "Bonus" + ToText(&row - ROWS);
        Define(type, {{"tag", "Component"}, {"passiveBonus_conditionalActive", 1}, {"speedBoost_speedPercent", 0.f}});
        Context::Root().SetItem("objects." + type + "." + row.Raised, row.By);
        EXPECT_EQ(CommanderRules::EffectOf({.Name = "CMB", .Component = type, .Multiplier = 3}), row.Effect)
            << row.Raised;
    }
}

TEST_F(FleetRuleTest, ACommanderOffersOnlyPossibleOrders) {
    Define("CommanderA", {{"tag", "FleetCommander"}});
    Tell("t,80,CommanderA");
    const auto& commander = *Base->FindObj<FleetCommanderController>("80");

    static const struct {
        int Fleet;
        const char *State, *OpenedFor;
        int Available;
        const char* Orders;
    } ROWS[] = {{60, "ready", "60", 1, "unassign"}, {0, "ready", "60", 1, "assign"}, {61, "ready", "60", 1, "assign"},
        {60, "deployed", "60", 1, ""}, {60, "customcombat", "", 3, ""}, {0, "ready", "", 1, "assign"},
        {60, "ready", "", 1, "unassign"}, {60, "ready", "", 2, "assign"}, {0, "ready", "", 0, ""}};

    for (const auto& row : ROWS) {
        Set("60", "state", row.State);
        Set("80", "fleetid", row.Fleet);
        const auto orders = CommanderRules::OrdersOf(commander, row.OpenedFor, row.Available);
        EXPECT_EQ(std::string(orders.CanAssign ? "assign" : "") + (orders.CanUnassign ? "unassign" : ""), row.Orders)
            << "leads " << row.Fleet << ", " << row.State << ", opened for " << row.OpenedFor;
    }
}

TEST_F(FleetRuleTest, ACommandersConditionNeedsEnoughShips) {
    EXPECT_FALSE(CommanderRules::ConditionOf("hull:frigate:1", nullptr).IsMet);
    EXPECT_TRUE(CommanderRules::ConditionOf("hull:frigate:1", &Fleet()).Text.starts_with("[37FCC7]"));
    EXPECT_FALSE(CommanderRules::ConditionOf("hull:frigate:2", &Fleet()).Text.starts_with("[37FCC7]"))
        << "a placeholder must not count as a frigate";
    EXPECT_EQ(CommanderRules::ConditionOf("", &Fleet()).Text, "");
}

// ---- Formations ----

TEST(FormationMap, FitsAnyFormationIntoItsFrame) {
    struct Row {
        std::vector<Vector2> Points;
        Vector2 Map;
        int Size;
        std::vector<Vector2> Places;
    };

    const Row rows[] = {
        // clang-format off
        {{{0, 0}, {0, 2}, {2, 0}}, {90, 90}, 30, {{-15, -15}, {15, -15}, {-15, 15}}},
        {{{0, 0}}, {90, 90}, 30, {{0, 0}}}, {{{5, 3}}, {90, 90}, 30, {{0, 0}}},  // a single ship, at any position
        {{{0, 0}, {0, 1}, {0, 2}, {0, 3}}, {80, 80}, 20, {{-30, 0}, {-10, 0}, {10, 0}, {30, 0}}},
        {{}, {90, 90}, 30, {}},
        // clang-format on
    };
    for (const Row& row : rows) {
        FleetFormationParams::Formation formation;
        formation.Positions = row.Points;
        const auto layout = FormationPositionMap::Fit(formation, row.Map, 30);
        EXPECT_EQ(layout.IconSize, row.Size);
        EXPECT_EQ(layout.Places, row.Places);
    }
}

}  // namespace qd
