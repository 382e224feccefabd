#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Base/Ships/FleetStatus.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

int CoinsFor(float seconds, float) { return static_cast<int>(seconds) / 10; }

struct FleetTest : BaseTest {
    FleetTest() {
        Context& root = Context::Root();
        for (const char* key : {"time", "cost"}) root.SetItem("static.emptyModifierValue." + std::string(key), 1.f);
        root.Get<ContextMapWithDefault>("static.defaultModifierSubCat")
            ->SetItem("_default", ">!/static.emptyModifierValue");
        CostModifier::RecreateSingleton();
        doors::RootView::CalculateInstantCost.SetFunction<&CoinsFor>();
        Define("EmptyHull", {{"tag", "Hull"}});
        Define("HullA",
            {{"tag", "Hull"}, {"hullCategory", "frigate"}, {"role", "support"}, {"health", 300}, {"maxMass", 100},
                {"slots", "LB_01,LB_02,AM_01"}, {"nameAndLevel", "<b>Hull</b> A"}});
        Define("GunA", {{"tag", "Weapon"}, {"nameAndLevel", "Gun A"}});
        Define("RelicA", {{"tag", "PersistentComponent"}});
        Define("Fleet", {{"tag", "Fleet"}});
        Define("FactoryA", {{"tag", "ShipFactory"}});
        TellAll({"t,12,EmptyHull", "t,60,Fleet", "t,61,Fleet"});
    }

    ~FleetTest() override { doors::RootView::CalculateInstantCost.Clear(); }

    void TellAll(std::initializer_list<std::string_view> lines) const {
        for (const std::string_view line : lines) EXPECT_EQ(Tell(line), "taken") << line;
    }

    template <class T> T& Get(const std::string& id) const { return *Ref(Base->FindObj<T>(id)); }

    BaseShipController& Ship(const std::string& id) const { return Get<BaseShipController>(id); }

    int Free() const { return Context::Root().GetValueOrElse("objects.RelicA.numFree", 0); }

    int Used() const { return Context::Root().GetValueOrElse("objects.RelicA.numEquipped", 0); }
};

struct Listener : ZelObject {
    void OnHeavy() { Text += "heavy "; }

    std::string Take() { return std::exchange(Text, {}); }

    std::string Text;
};

}  // namespace

// The server sends random changes. A ship must belong to the fleet in whose slot it is, and each part must be in
// exactly one slot, or free.
TEST_F(FleetTest, EachShipAndPartIsInOneSlotAfterRandomChanges) {
    constexpr int SHIPS = 5, RELICS = 6, SLOTS = 3;
    for (int i = 0; i < SHIPS; ++i) Tell("t," + ToText(100 + i) + ",HullA");
    for (int i = 0; i < RELICS; ++i) Tell("t," + ToText(200 + i) + ",RelicA");
    Tell("t,199,GunA");
    Random random(3);
    // the content of each slot: "60,0" has a ship, or 12 if it is empty; "100,LB_0" has a part ("relic"), or 199
    std::map<std::string, int> fleetSlots, shipSlots;
    const auto put = [&](std::map<std::string, int>& slots, const std::string& to, int id, int nothing) {
        std::string from;
        for (const auto& [slot, held] : slots)
            if (held == id) from = slot;
        const int last = slots.contains(to) ? slots[to] : nothing;
        slots[to] = id;
        if (!from.empty()) slots[from] = from == to ? id : last;  // the two swap their places
        Tell("e," + to + "," + ToText(id));
        if (!from.empty()) Tell("e," + from + "," + ToText(slots[from]));
    };
    std::map<int, int> reserved;
    for (int step = 0; step < 600; ++step) {
        const int ship = 100 + random.Range(0, SHIPS), relic = 200 + random.Range(0, RELICS);
        switch (random.Range(0, 5)) {
            case 0:
            case 1:
                put(fleetSlots, ToText(60 + random.Range(0, 2)) + "," + ToText(random.Range(0, SLOTS)), ship, 12);
                break;
            case 2: put(shipSlots, ToText(ship) + ",LB_" + ToText(random.Range(0, SLOTS)), relic, 199); break;
            case 3: Get<PersistentComponentController>(ToText(relic)).AddReservation(), ++reserved[relic]; break;
            case 4:
                if (reserved[relic] > 0)
                    Get<PersistentComponentController>(ToText(relic)).RemoveReservation(), --reserved[relic];
                break;
        }
        int used = 0;
        for (int id = 200; id < 200 + RELICS; ++id)
            if (reserved[id] > 0 || std::ranges::any_of(shipSlots, [&](const auto& slot) { return slot.second == id; }))
                ++used;
        ASSERT_EQ(Used(), used) << step;
        ASSERT_EQ(Free() + Used(), RELICS) << step;
        ASSERT_EQ(Shown("[objects.RelicA.numFreeTotal]"), ToText(Free()))
            << step << ": the number of free parts in lists and recipes";
        for (int id = 100; id < 100 + SHIPS; ++id) {
            int fleet = BaseShipController::NO_FLEET;
            for (const auto& [slot, held] : fleetSlots)
                if (held == id) fleet = slot.starts_with("60") ? 60 : 61;
            ASSERT_EQ(Ship(ToText(id)).Fleet(), fleet) << step << ": " << id;
        }
    }
    Get<PersistentComponentController>("200").AddReservation();
    for (int id = 100; id < 100 + SHIPS; ++id) Ship(ToText(id)).Dispose();
    for (int id = 200; id < 200 + RELICS; ++id) Tell("v," + ToText(id) + ",d");
    EXPECT_EQ(Free(), 0);
    EXPECT_EQ(Used(), 0);
}

TEST_F(FleetTest, AShipShowsTheValuesFromTheServer) {
    TellAll({"t,50,HullA", "t,70,GunA", "t,71,GunA", "e,50,LB_01,70", "e,50,LB_02,71"});
    Context::Root().SetItem("spawnShips.Wasp.dps", 10);
    BaseShipController& ship = Ship("50");
    const auto heard = New<Listener>();
    ship.OnOverweight.Add<&Listener::OnHeavy>(heard.Get());
    for (const int mass : {120, 130, 90, 120}) Set("50", "mass", mass);
    Set("50", "armor_health", 500);
    Set("50", "dps", 100);
    for (int i = 0; i < 2; ++i) Set("50", "spawnerTypes", "Wasp:Unknown");
    EXPECT_EQ(
        Shown("[instances.base.50.isOverweight] [instances.base.50.totalHealth] [instances.base.50.dps]"), "1 800 110");
    EXPECT_EQ(heard->Take(), "heavy heavy ");
    Tell("e,60,0,50");
    EXPECT_EQ(ship.GenerateTemplateString(), "HullA,LB_01:GunA,LB_02:GunA");
    EXPECT_EQ(ship.GenerateFriendlyNameTemplateString(), "Hull A: 2 x Gun A, ");

    const struct {
        const char *Key, *Value;
        bool IsAllowed;
    } ROWS[] = {
        {"equipSlotRestriction", "AM,XX", true},
        {"equipSlotRestriction", "XX", false},
        {"equipHullTypeRestriction", "HullB", false},
        {"equipTierRestriction", "3,4", false},
        {"equipTierRestriction", "0", true},
        {"equipHullCategoryRestriction", "cruiser", false},
        {"equipRoleRestriction", "support", true},
        {"category", "skin", false},
    };

    for (const auto& row : ROWS) {
        const Ref<Context> item = Context::Root().Get("item" + ToText(&row - ROWS));
        item->SetItem(row.Key, row.Value);
        EXPECT_EQ(ship.CheckEquipRestrictions(*item), row.IsAllowed) << row.Key << " " << row.Value;
    }
    const Ref<Context> either = Context::Root().Get("either");
    either->SetItem("equipHullCategoryRestriction", "cruiser");
    either->SetItem("equipRoleRestriction", "support");
    EXPECT_TRUE(ship.CheckEquipRestrictions(*either)) << "a ship that meets one of both restrictions must be allowed";
}

TEST_F(FleetTest, RequestsOneRefitAtATime) {
    TellAll({"t,50,HullA", "t,51,HullA"});
    TakeOrders();
    Set("51", "mass", 200);
    Ship("50").RefitHull("32");
    Ship("50").RefitHull("32");
    Ship("51").RefitHull("32");
    EXPECT_EQ(TakeOrders(), "c 32 f,50\n");
    doors::RootView::OnActionDenied.Raise("32", "busy");
    Ship("51").RefitHull("32");
    EXPECT_EQ(TakeOrders(), "c 32 fm,51\n") << "an overweight ship must be refitted by the order \"fm\"";
    for (int i = 0; i < 11; ++i) Wait(1);
    Ship("50").RefitHull("32");
    EXPECT_EQ(TakeOrders(), "c 32 f,50\n") << "another refit must be possible if the last one wasn't answered";
    Ship("50").Dispose();
    Ship("51").RefitHull("32");
    EXPECT_EQ(TakeOrders(), "c 32 fm,51\n") << "a refit of a ship that is gone must not block the next one";
}

TEST_F(FleetTest, AFleetReportsItsStateAndSendsOrders) {
    TellAll({"t,50,HullA", "t,51,HullA", "t,80,FleetCommander", "e,60,0,50", "e,60,1,51", "e,60,2,12"});
    auto& fleet = Get<BaseFleetController>("60");
    EXPECT_TRUE(fleet.IsDocked() && !fleet.IsEmpty() && !fleet.CanLaunch());
    EXPECT_EQ(fleet.GetFleetShips().size(), 3);
    EXPECT_FALSE(Ship("12").IsInFleet());
    const auto heard = New<Listener>();
    fleet.OnOverweight.Add<&Listener::OnHeavy>(heard.Get());
    Context::Root().SetItem("instances.base.RepairYard.maxFleetMass", 100);
    for (const int mass : {50, 120, 130}) Set("60", "mass", mass);
    EXPECT_EQ(heard->Take(), "heavy ");
    Context::Root().SetItem("global.vars.fleetXpWeight", 0.5f);
    for (const auto& [id, xp] : {std::pair{"50", int64_t(100)}, {"51", int64_t(200)}})
        Context::Root().SetItem("instances.base." + std::string(id) + ".xp", xp);
    EXPECT_EQ(fleet.CalculateFleetXP(), 750);
    Set("60", "commanderid", 80);
    Set("80", "fleetid", 60);
    EXPECT_EQ(Shown("[instances.base.60.commander.Id] [instances.base.80.fleet.Id] [instances.base.51.Fleet.Id]"),
        "80 60 60");
    TakeOrders();
    fleet.AddShipToFleet("31", 2, "50");
    fleet.RepairFleet("31", true);
    Get<FleetCommanderController>("80").AssignFleet("0");
    EXPECT_EQ(TakeOrders(), "c 31 e,60,2,50\nc 31 f,60,1\nc 80 af,0\n");
}

// If several reasons keep a fleet at home, the first one of a fixed order must be shown. Without any reason, the fleet
// must launch.
TEST_F(FleetTest, AFleetLaunchesOnlyWhenNothingPreventsIt) {
    using enum FleetStatus;
    Define("RepairYardA", {{"tag", "RepairYard"}});
    Define("FactoryB", {{"tag", "ShipFactory"}});
    TellAll({"t,31,RepairYardA", "t,33,FactoryB", "t,50,HullA", "e,60,0,12"});
    const auto& fleet = Get<BaseFleetController>("60");
    TakeOrders();
    const auto expect = [&](FleetStatus status, const std::string& id, const std::string& key, const auto& mended) {
        EXPECT_EQ(StatusOf(&fleet), status);
        EXPECT_FALSE(FleetLaunch::LaunchFleet(&fleet));
        Set(id, key, mended);
    };
    Set("60", "state", "deployed");
    Set("60", "mass", 20);
    Set("31", "maxFleetMass", 10);
    Set("31", "powered", 0);
    Set("31", "health", 0.5f);
    Set("33", "constructingId", 50);  // the ship is being refitted
    expect(AWAY, "60", "state", "docking");
    expect(DOCKING, "60", "state", "customcombat");
    expect(FIGHTING, "60", "state", "repairing");
    expect(EMPTY, "60", "state", "repairing");
    Tell("e,60,0,50");
    expect(IN_REPAIR, "60", "state", "damaged");
    expect(IN_FACTORY, "33", "constructingId", 0);
    expect(TOO_HEAVY, "60", "mass", 10);
    expect(DAMAGED, "60", "state", "ready");
    expect(NOT_READY, "60", "launch", 1);
    expect(YARD_UNPOWERED, "31", "powered", 1);
    expect(YARD_DAMAGED, "31", "health", 1.f);
    EXPECT_EQ(TakeOrders(), "");
    EXPECT_TRUE(FleetLaunch::LaunchFleet(&fleet) && FleetLaunch::LaunchFleetForTLC(&fleet, "77"));
    EXPECT_EQ(TakeOrders(), "ry lf,60\nc 77 tlcbr,60\n");
    EXPECT_EQ(StatusOf(nullptr), GONE);
}

// All prices must use the best discount. This holds if a discount is sent twice, and the normal prices must return when
// it ends.
TEST_F(FleetTest, RepairsUseTheBestDiscount) {
    const auto prices = [] {
        return Shown(
            "[instances.base.60.repair.cost.Time.cost] [instances.base.60.repair.cost.Coins.cost] [instances.base.60.metaRepairCost]");
    };
    const auto discount = [](const std::string& name, float multiplier, bool begins,
                              const std::string& category = "repairfleet") {
        Context& root = Context::Root();
        root.SetItem("mods." + name + ".multiplier", multiplier);
        root.SetItem("mods." + name + ".time", multiplier);
        root.SetItem("mods." + name + ".modType", "PeakSpend");
        if (begins)
            CostModifier::Inst().AddActivityModifier(
                {.category = category, .currency = "time", .contextPath = "mods." + name});
        else CostModifier::Inst().OnModifierEnd(category, "", "mods." + name, "time");
    };
    Set("60", "repair.cost.Time.cost", 1000);
    Set("60", "repair.cost.Coins.cost", 7);
    for (const auto& [name, value] :
        {std::pair{"metaRepairCost", 50}, {"baseMetaRepairCost", 50}, {"baseMetaRepairTime", 600}})
        Set("60", name, value);
    EXPECT_EQ(prices(), "1000 100 50");
    discount("a", 0.5f, true);
    discount("a", 0.5f, true);
    EXPECT_EQ(prices(), "500 50 30");
    discount("b", 0.8f, true);
    EXPECT_EQ(prices(), "500 50 30");
    discount("far", 0.25f, true, "remoterepairfleet");  // only for repairs away from the base
    EXPECT_EQ(prices(), "500 50 15");
    discount("far", 0.25f, false, "remoterepairfleet");
    EXPECT_EQ(prices(), "500 50 30");
    discount("a", 0.5f, false);
    EXPECT_EQ(prices(), "800 80 48");
    discount("b", 0.8f, false);
    EXPECT_EQ(prices(), "1000 100 50");
    // The fleet is damaged again. The server sends the price first, and its other values later.
    Set("60", "metaRepairCost", 90);
    EXPECT_EQ(prices(), "1000 100 90");
    discount("a", 0.5f, true);
    Set("60", "metaRepairCost", 120);
    Set("60", "baseMetaRepairTime", 1200);
    EXPECT_EQ(prices(), "500 50 60");
}

TEST_F(FleetTest, ADesignReservesItsPartsUntilItEnds) {
    Define("EmptyHullComponent", {{"tag", "Component"}});
    Define("TokenA", {{"tag", "Consumable"}, {"filter", "Token"}, {"product", "GunA"}});
    TellAll({"t,50,HullA", "t,200,RelicA", "t,199,EmptyHullComponent", "e,50,LB_01,200", "t,90,TokenA", "t,70,GunA"});
    Set("90", "count", 3);
    EXPECT_EQ(Shown("[objects.GunA.consumableContext.displayCount] [hud.numInventoryItems]"), "3 3");

    // opens a refit of the ship 50, which has the part 200, as the server does
    const auto open = [&] {
        Tell("t,99,RefitHullEquipment");
        Set("99", "_inherits", ">/instances.base.50");
        TellAll({"e,99,LB_01,200", "e,99,LB_02,70"});
        Set("99", "tokens", "70");
        Set("99", "cost.Time.cost", 100);
        TellAll({"v,99,rh"});
        return Ref(Base->FindObj<EditHullController>("99"));
    };
    const auto piece = [&] { return Get<PersistentComponentController>("200").EquippedTo(); };
    Ref<EditHullController> design = open();
    EXPECT_EQ(Shown("[objects.GunA.consumableContext.displayCount] [instances.base.99.cost.Coins.cost]"), "2 10");
    EXPECT_EQ(design->ShipType(), "HullA");
    EXPECT_EQ(Used(), 1);
    EXPECT_EQ(piece(), nullptr) << "a part of the design must not belong to the ship, too";
    EXPECT_FALSE(design->CanEquipItem("RelicA"));
    Tell("e,99,LB_01,199");
    EXPECT_EQ(Free(), 1) << "a part that was taken off must be free";
    EXPECT_TRUE(design->CanEquipItem("RelicA"));
    TakeOrders();
    design->Cancel();
    EXPECT_EQ(TakeOrders(), "c 99 c\n");
    EXPECT_EQ(piece(), &Ship("50"));
    EXPECT_EQ(Shown("[objects.GunA.consumableContext.displayCount]"), "3");

    design = open();
    design->BuildShip(true);
    EXPECT_EQ(TakeOrders().substr(0, 9), "c 99 y,1\n");
    EXPECT_EQ(piece(), &Ship("50"));
    EXPECT_EQ(Base->FindObj("99"), nullptr);
    Set("90", "count", 0);
    EXPECT_EQ(Base->FindObj("90"), nullptr);
    EXPECT_EQ(Shown("[hud.numInventoryItems]"), "0");
}

TEST_F(FleetTest, ABuildingKeepsItsPartsWhenItsDesignIsCancelled) {
    Define("TowerA", {{"tag", "Module"}, {"maxMass", 10}});
    TellAll({"t,34,TowerA", "t,200,RelicA", "e,34,SH_0,200", "t,99,EditModuleEquipment"});
    Set("99", "_inherits", ">/instances.base.34");
    TellAll({"e,99,SH_0,200", "v,99,e", "v,99,end"});
    const Ref<EditModuleController> design = Base->FindObj<EditModuleController>("99");
    EXPECT_TRUE(design->IsTypeReady());
    const auto heard = New<Listener>();
    design->OnOverweight.Add<&Listener::OnHeavy>(heard.Get());
    for (const int mass : {11, 12, 9, 11}) Set("99", "mass", mass);
    EXPECT_EQ(heard->Take(), "heavy heavy ");
    auto& piece = Get<PersistentComponentController>("200");
    EXPECT_EQ(piece.EquippedTo(), nullptr);
    TakeOrders();
    design->Cancel();
    EXPECT_EQ(TakeOrders(), "c 99 c\n");
    EXPECT_EQ(piece.EquippedTo(), Base->FindObj("34"));
    EXPECT_EQ(Used(), 1);
}

TEST_F(FleetTest, ADesignWarnsOfWeaponsThatCannotFire) {
    Define("Beam", {{"tag", "Weapon"}, {"rangeMin", 50.f}, {"rangeMax", 40.f}, {"cb", 1}});
    Define("Lens", {{"tag", "Component"}, {"category", "weaponbooster"}, {"weaponBoost_rangeMax", 20.f}});
    TellAll({"t,50,HullA", "t,70,Beam", "t,71,Lens", "t,99,EditHullEquipment"});
    Set("99", "_inherits", ">/instances.base.50");
    TellAll({"v,99,eh", "e,99,LB_01,71"});
    auto& design = Get<EditHullController>("99");
    EXPECT_EQ(design.CheckEquipWarning("LB_02", "Beam"), EditHullController::None);
    Tell("e,99,LB_02,70");
    EXPECT_EQ(design.CheckEquipWarning("LB_01", "EmptyHullComponent"), EditHullController::InvalidOtherRange);
    Define("Blinder", {{"tag", "Component"}, {"category", "weaponbooster"}, {"weaponBoost_rangeMin", 30.f}});
    EXPECT_EQ(design.CheckEquipWarning("SP_01", "Blinder"), EditHullController::InvalidOtherRange);
    Set("99", "max_range", 45.f);
    EXPECT_EQ(design.CheckEquipWarning("AM_01", "Beam"), EditHullController::InvalidRange);
    TakeOrders();
    EXPECT_TRUE(design.EquipToHull("LB_01", "EmptyHullComponent", nullptr, nullptr));
    EXPECT_EQ(TakeOrders(), "c 99 e,LB_01,EmptyHullComponent\n")
        << "no warning is due, since the beam couldn't fire before either";
}

TEST_F(FleetTest, TheFactoryReservesPartsForTheShipThatItBuilds) {
    TellAll({"t,32,FactoryA", "t,200,RelicA", "t,201,RelicA"});
    Set("32", "hull.HullA", "70");
    Set("32", "constructingId", 0);
    Tell("t,70,HullA");
    EXPECT_FALSE(Ship("70").IsAvailableShip()) << "the ship that new designs are copied from must not be available";

    const auto build = [&](int number) {
        const std::string id = ToText(number);
        Set("32", "isConstructingRefit", 0);
        Set("32", "constructingId", number);
        TellAll({"v,32,pcu,200;201"});
        Tell("t," + id + ",HullA");
        EXPECT_TRUE(Ship(id).IsConstructing());
        EXPECT_EQ(Used(), 2);
    };
    build(50);
    Tell("t,50,HullA");
    EndFrame();
    EXPECT_TRUE(Ship("50").IsConstructing()) << "the ship must stay under construction when the server sends it again";
    Tell("ac,32,conship");
    EXPECT_EQ(Used(), 0);
    Set("32", "constructingId", 0);
    EXPECT_EQ(Base->FindObj("50"), nullptr) << "the half-built ship must disappear when its construction is cancelled";
    build(51);
    TellAll({"e,51,LB_01,200", "v,32,cc,51"});
    Set("32", "constructingId", 0);
    ASSERT_NE(Base->FindObj("51"), nullptr);
    EXPECT_FALSE(Ship("51").IsConstructing());
}

}  // namespace qd
