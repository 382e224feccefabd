// The client and the local server compute prices, times and losses independently. These tests compare their results.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/FormationPositionMap.h"
#include "Game/UIControllers/Construct/HandheldConstructDialogController.h"
#include "Game/UIControllers/Crafting/ConsumableRecycleDialog.h"
#include "Game/Utils/PowerGrid.h"
#include "Game/Utils/Prices/DefinitionDiscounts.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Game/Utils/Stats/SlotRules.h"
#include "Game/Utils/Stats/WeaponRange.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Battle/Battle.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <regex>

namespace qd {
namespace {

struct ClientServerAgreement : testing::Test {
    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }

    // Changes the base on the server, which informs the client.
    void Change(const std::function<void(server::BaseChange& base)>& change) {
        std::string lines;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            server::BaseChange base(world.Players().front()->Base, Game.Server->GetDefinitions());
            change(base);
            server::TellLimits(base);
            lines = base.Lines;
        });
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    }

    static const Context* Definition(const std::string& type) { return Context::Root().Exists("objects." + type); }

    // Returns the number in the text that warns the player of a loss, or 0 if there is no such text.
    static int ToldLost() {
        const std::string texts = GameRun::Texts();
        for (const std::string_view line : Split(texts, '\n')) {
            if (line.find(" lost") == line.npos && line.find(" lose ") == line.npos) continue;
            int number = 0;
            for (const char letter : line)
                if (letter >= '0' && letter <= '9') number = number * 10 + letter - '0';
            return number;
        }
        return 0;
    }

    GameRun Game;
};

}  // namespace

// Functions of the local server that return a string name the reason for refusing an order. The client must have a text
// for each reason.
TEST_F(ClientServerAgreement, ClientHasATextForEachRefusal) {
    int refusals = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("LocalServer")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream stream(file.path());
        bool isOrder = false;
        for (std::string line; std::getline(stream, line);) {
            if (line.starts_with('}')) isOrder = false;
            isOrder |= line.find("const char* ") < 8 && line.ends_with('{');
            std::smatch reason;
            if (!isOrder || !std::regex_search(line, reason, std::regex("return \"(\\w+)\";"))) continue;
            ++refusals;
            EXPECT_TRUE(Context::Root().Exists("dialog.messagebox." + reason[1].str())) << file.path() << ": " << line;
        }
    }
    EXPECT_GT(refusals, 100);
}

TEST_F(ClientServerAgreement, OnDurationsAndPricesOfFinishingAtOnce) {
    const server::Definitions& known = Game.Server->GetDefinitions();
    for (int seconds = 0; seconds < 1'000'000; seconds += 1 + seconds / 50)
        ASSERT_EQ(doors::RootView::CalculateInstantCost(static_cast<float>(seconds), 0), known.CoinsFor(seconds))
            << seconds << " s";
    std::map<std::string, std::string> categories;
    for (const auto& [name, type] : known.Types())
        if (const Context* definition = Definition(name); definition && type.Seconds > 0)
            if (std::string category = DefinitionDiscounts::CategoryOf(*definition); !category.empty())
                categories[name] = std::move(category);
    std::map<std::string, double> times;
    int discounts = 0;
    Change([&](server::BaseChange& base) {
        for (const auto& [name, category] : categories) {
            const double full = known.Find(name)->Seconds;
            times[name] = base.SecondsWithDiscount(category, full);
            if (times[name] < full) ++discounts;
        }
    });
    EXPECT_GT(discounts, 0) << "a new player must have a discount";
    for (const auto& [name, seconds] : times) {
        EXPECT_EQ(Definition(name)->GetValueOrElse("cost.Time", 0), seconds) << name;
        EXPECT_EQ(Definition(name)->GetValueOrElse("cost.Coins", 0), known.CoinsFor(seconds)) << name;
    }
}

TEST_F(ClientServerAgreement, OnWhichBuildingsHavePower) {
    const server::Definitions& known = Game.Server->GetDefinitions();
    std::vector<std::string> types;
    for (const auto& [name, type] : known.Types())
        if (type.IsModule() && type.Tag != "Outpost" && !type.Sizes.empty()) types.push_back(name);
    std::mt19937 random(3);
    const auto any = [&](size_t count) { return static_cast<int>(random() % count); };
    constexpr int GRID = 20;
    int dark = 0;
    for (int round = 0; round < 200; ++round) {
        server::Base base;
        base.PowerDistance = 1 + any(4);
        std::vector<PowerGrid::Module> modules;
        for (int i = 0; i < 12; ++i) {
            const std::string type = i == 0 ? "MOD_REB_POP_01" : types[static_cast<size_t>(any(types.size()))];
            const int x = any(GRID - 4), y = any(GRID - 4), rotation = any(2);
            const server::GridArea area = server::AreaOf(*known.Find(type), x, y, rotation);
            const Rect cells(static_cast<float>(area.Left), static_cast<float>(area.Top),
                static_cast<float>(area.Right - area.Left), static_cast<float>(area.Bottom - area.Top));
            if (std::ranges::any_of(modules, [&](const auto& other) { return other.Area.Overlaps(cells); })) continue;
            modules.push_back({cells, i == 0 ? PowerGrid::Role::CENTRE : PowerGrid::Role::CONSUMER});
            base.Objects.push_back({.Id = i + 1, .Type = type, .At = {x, y}, .Rotation = rotation});
        }
        server::BaseChange(base, known).SharePower();
        const std::vector<Vector2> powered = PowerGrid::FindPoweredCells(modules, GRID, base.PowerDistance);
        auto module = modules.begin();
        for (const server::BaseObject& object : base.Objects) {
            const Rect& area = module++->Area;
            const bool hasPower = std::ranges::any_of(
                powered, [&](const Vector2& cell) { return area.Contains(cell + 0.5f); });
            ASSERT_EQ(hasPower, server::NumberIn(object.Values, "powered") == 1)
                << "round " << round << ", " << object.Type;
            if (!hasPower) ++dark;
        }
    }
    EXPECT_GT(dark, 100);
}

TEST_F(ClientServerAgreement, OnWhichPartsBoostWhichWeapons) {
    battle::BattleDefinitions battleDefinitions;
    std::string problem;
    ASSERT_TRUE(battleDefinitions.Load("Content/definitions", problem)) << problem;
    int pairs = 0, boosts = 0;
    std::vector<std::string> weapons, helpers;
    for (const auto& [name, type] : Game.Server->GetDefinitions().Types()) {
        const Context* item = Definition(name);
        if (!item) continue;
        if (type.Tag == "Weapon" && item->GetValueOrElse("damagePerShot", 0.f) > 0) weapons.push_back(name);
        if (item->GetValueOrElse("equipSlotRestriction", "") == "SP") helpers.push_back(name);
    }
    for (const std::string& weapon : weapons)
        for (const std::string& helper : helpers) {
            SCOPED_TRACE(weapon + " beside " + helper);
            const battle::Design alone{.Hull = "", .Parts = {{weapon, ""}}},
                helped{.Hull = "", .Parts = {{weapon, ""}, {helper, ""}}};
            const auto ships = battleDefinitions.Fit({alone, helped});
            const battle::Weapon &before = ships[0]->Weapons.front(), &after = ships[1]->Weapons.front();
            const FittedSlot slots[] = {
                {.Id = "LB_01", .Type = "LB", .Item = weapon}, {.Id = "SP_01", .Type = "SP", .Item = helper}};
            const bool isBoosted = SlotRules::BoostOf(slots, 0) != SlotRules::Boost::DISABLED;
            EXPECT_EQ(isBoosted, after.Damage > before.Damage);
            EXPECT_EQ(isBoosted, SlotRules::BoostOf(slots, 1) != SlotRules::Boost::DISABLED);

            const Context& item = *Definition(weapon);
            WeaponRange range(item.GetValueOrElse("boostCategory", ""), item.GetValueOrElse("boostCategoryType", ""));
            range.AddBooster(Definition(helper));
            float near = item.GetValueOrElse("rangeMin", 0.f), far = item.GetValueOrElse("rangeMax", 0.f);
            range.Apply(near, far);
            EXPECT_FLOAT_EQ(near, after.Near);
            EXPECT_FLOAT_EQ(far, after.Far);
            ++pairs;
            if (isBoosted) ++boosts;
        }
    EXPECT_GT(boosts, 5);
    EXPECT_GT(pairs, 100);
}

// The dialog "Formation" and its cards must show the positions that ships have when a battle begins.
TEST_F(ClientServerAgreement, OnPositionsInFormations) {
    using enum battle::Fleet::Formation;
    battle::BattleDefinitions battleDefinitions;
    std::string problem;
    ASSERT_TRUE(battleDefinitions.Load("Content/definitions", problem)) << problem;
    for (const auto& [type, flies] : {std::pair("FRM_LINE", LINE), {"FRM_WEDGE", WEDGE}, {"FRM_COLUMN", COLUMN}}) {
        const FleetFormationParams::Formation* shown = FormationPositionMap::Find(type);
        ASSERT_TRUE(shown) << type;
        battle::Battle battle(battleDefinitions, 1);
        battle.Join({.Player = 1001, .Flies = flies}, battle::ReadShips("6*HUL_REB_LBR_MET_01"));
        const auto aside = [](const Vector2& ahead, const Vector2& apart) {
            return ahead.x * apart.y - ahead.y * apart.x;
        };
        // The direction of the bows, then the ships' positions. In the dialog y leads up, in battles down.
        const std::pair<Vector2, std::vector<Vector2>> pictures[] = {
            {{0, 1}, FormationPositionMap::Fit(*shown, {300, 300}, 30).Places},
            {{1.7f, -1.05f}, FormationPositionMap::FitAsInBattle(*shown, {300, 300}, 300).Places}};
        for (const auto& [bow, places] : pictures)
            for (size_t one = 0; one < battle.Ships.size(); ++one)
                for (size_t other = 0; other < battle.Ships.size(); ++other) {
                    if (aside(bow, places[one] - places[other]) < 1) continue;
                    EXPECT_LT(
                        aside(battle.Ships[one]->Heading, battle.Ships[one]->Place - battle.Ships[other]->Place), 0)
                        << type << ": ship " << one + 1 << " is on the wrong side of ship " << other + 1;
                }
    }
}

TEST_F(ClientServerAgreement, OnStoredResources) {
    EXPECT_TRUE(std::ranges::equal(server::STORED, BaseNames::RESOURCE_TYPES_MAIN));
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN)
        EXPECT_GT(ResourceStorage(resource).Most, 0) << resource;
}

// If a dialog warns of a loss, exactly that must be lost.
TEST_F(ClientServerAgreement, OnResourcesLostToFullStorage) {
    int storage = 0;
    const auto fill = [&](int room) {
        Change([&](server::BaseChange& base) {
            server::TellLimits(base);
            for (const std::string_view resource : server::STORED) {
                server::BaseObject& stock = *base.Base.Find(resource);
                base.Set(stock, "cur", server::NumberIn(stock.Values, "max") - room);
            }
        });
        ASSERT_TRUE(Game.RunUntil([&] {
            return std::ranges::all_of(
                server::STORED, [&](std::string_view one) { return ResourceStorage(one).FreeSpace() == room; });
        }));
    };
    Change([&](server::BaseChange& base) {
        // If the player has no workshop, boxes open by themselves. So the base gets one, and a storage.
        for (const auto& [type, x] : {std::pair{"MOD_REB_WOR_01", 16}, {"StorageA", 0}}) {
            server::BaseObject& made = base.Make(type);
            made.At = {x, 1};
            storage = made.Id;
            base.Tell("t", made.Id, type, 0);
            base.Tell("p", made.Id, x, 1);
            base.Set(made, "powered", 1);
            base.Set(made, "health", 1.f);
        }
        base.Grant("BOX_MISS_03", 2);
        base.Grant("PAR_FRAME", 4);
    });
    ASSERT_TRUE(Game.RunUntil(
        [&] { return !doors::Hud::IsLoadingScreenActive() && doors::RootView::Base()->FindObj(ToText(storage)); }));

    // opens boxes
    fill(100);
    int ore = ResourceStorage("Ore").Held;
    UIManager::Inst().QueueDialog(New<MysteryUnboxAllInitData>());
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Done"); })) << Game.Log.Lines();
    Game.RunFrames(10);
    EXPECT_EQ(ToldLost(), 0) << GameRun::Texts();
    int brought = 0;
    for (int i = 0; const Context* item = Context::Root().Exists("dialog.allBoxesPopup.items." + ToText(i)); ++i)
        if (item->GetValueOrElse("type.type", "") == "Ore") brought += item->GetValueOrElse("quantity", 0);
    EXPECT_GT(brought, 100) << "the boxes must contain more ore than fits into storage";
    EXPECT_EQ(ResourceStorage("Ore").Held - ore, brought);
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);

    // recycles parts
    fill(100);
    ore = ResourceStorage("Ore").Held;
    const Ref<Context> frames = Context::Root().Get("objects.PAR_FRAME");
    UIManager::Inst().QueueDialog(New<ConsumableRecycleInitData>(frames->GetValueOrElse("consumableInstance.Id", "")));
    Game.TapPart("All");
    Game.RunFrames(10);
    int told = ToldLost();
    EXPECT_GT(told, 0) << GameRun::Texts();
    Game.TapPart("TakeApart");
    Game.Press("ok");
    EXPECT_TRUE(Game.RunUntil([&] { return ResourceStorage("Ore").FreeSpace() == 0; })) << Game.Log.Lines();
    EXPECT_EQ(told, 4 * frames->GetValueOrElse("refund.Ore", 0) - (ResourceStorage("Ore").Held - ore));

    // recycles a storage and what it holds
    fill(0);
    const auto sum = [] {
        int held = 0;
        for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN) held += ResourceStorage(resource).Held;
        return held;
    };
    const int before = sum(), most = ResourceStorage("Ore").Most;
    UIManager::Inst().QueueDialog(New<RecycleModuleInitData>(ToText(storage)));
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Buttons/Recycle"); })) << Game.Log.Lines();
    Game.RunFrames(10);
    told = ToldLost();
    EXPECT_GT(told, 0) << GameRun::Texts();
    Game.TapPart("Buttons/Recycle");
    Game.Press("ok");
    EXPECT_TRUE(Game.RunUntil([&] { return ResourceStorage("Ore").Most < most && before - sum() == told; }))
        // waits, since the resources change one after another
        << "told " << told << ", lost " << before - sum() << Game.Log.Lines();
}

// The menu of a place shows how long a fleet needs. The server must then say the same.
TEST_F(ClientServerAgreement, OnFlightTimes) {
    constexpr int HOME = 101, SECTOR = 100;

    const struct {
        std::string_view Fleet;
        int Map;
        std::string_view Button;
        Vector2 Way;
    } ROWS[] = {
        {Id::FIRST_FLEET, HOME, "Move", {90, 20}},
        {Id::FIRST_FLEET, HOME, "Move", {-60, 0}},
        {Id::FIRST_FLEET, SECTOR, "Warp", {430, 1400}},
        {Id::SECOND_FLEET, SECTOR, "Move", {430, 1400}},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(fmt::format("{} on {} by {}", row.Fleet, row.Map, row.Button));
        doors::Views::RequestMetaView(row.Map, nullptr);
        ASSERT_TRUE(Game.RunUntil([&] {
            return doors::Views::CurrentMapId() == row.Map && MetaView::Current() && MetaView::Current()->IsReady()
                && !doors::Hud::IsLoadingScreenActive();
        })) << Game.Log.Lines();
        doors::RootView::Fleets()->SelectFleet(row.Fleet);
        const ProxyFleet& fleet = *doors::RootView::Fleets()->CurrentSelectedFleet();
        const Vector2 place = MetaView::Current()->HomePos() + row.Way;
        MetaView::Current()->ShowPlace(place);
        Game.Wait(1);
        Game.Tap(*MetaView::Current()->OnScreen(place));
        const auto told = [] { return Context::Root().GetValueOrElse("contextMenu.flightTime", 0.f); };
        EXPECT_TRUE(Game.RunUntil([&] { return told() > 0; }, 5));
        const float seconds = told();
        Game.PressMenu(row.Button);
        const auto left = [&] { return fleet.MetaFleet() ? fleet.MetaFleet()->RemainingTime() : 0; };
        EXPECT_TRUE(Game.RunUntil([&] { return !fleet.AwaitsAnswer() && left() > 0; }, 5));
        EXPECT_NEAR(left(), seconds, 1.5f);
        EXPECT_GT(seconds, 2);
    }
}

// The dialog's text, such as "26 buildings free", must fit the number of cards below it.
TEST_F(ClientServerAgreement, OnNumberOfBuildingsLeftToBuild) {
    std::mt19937 random(5);
    for (int round = 0; round < 12; ++round) {
        // replaces the bridge, and adds or removes some buildings
        Change([&](server::BaseChange& base) {
            for (const auto& [name, type] : base.Known.Types())
                if (type.IsModule() && type.Level == 1 && type.Tag != "Outpost" && random() % 3 == 0)
                    base.SetAmountOf(name, "cur", static_cast<int>(random() % 3));
        });
        Game.RunFrames(10);
        int free = 0;
        for (const std::string& path : HandheldConstructDialogController::ModuleList()) {
            const Context& module = *Context::Root().Exists(path);
            free += std::max(module.GetValueOrElse("max", 0) - module.GetValueOrElse("cur", 0), 0);
        }
        EXPECT_EQ(Context::Root().GetValueOrElse("hud.availabletobuild", -1), free) << "round " << round;
    }
}

}  // namespace qd
