#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Config.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Net/Network.h"
#include "Tests/EndToEnd/Steps/Step.h"

namespace qd {
namespace {

void GiveCrowd(GameRun& game, int count) {
    static constexpr std::string_view HULLS[] = {
        "HUL_REB_COR_MET_01", "HullA", "HUL_REB_CRU_MET_01", "HUL_IVR_FRI_MET_01"};
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (int i = 0; i < count; ++i) {
            const int ship = 97000 + 2 * i, gun = ship + 1;
            base.Objects.push_back({.Id = gun, .Type = i % 3 ? "WEA_REB_HUL_GRA_01_01" : "WEA_REB_HUL_SPE_01_01"});
            base.Objects.push_back({.Id = ship,
                .Type = std::string(HULLS[static_cast<size_t>(i) % std::size(HULLS)]),
                .Fitted = {gun},
                .Slots = {"LB_01"}});
            base.Find(Start::FIRST_FLEET)->Fitted.push_back(ship),
                base.Find(Start::FIRST_FLEET)->Slots.push_back(ToText(10 + i));
        }
    });
}

void LeaveOneShip(GameRun& game) {
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        server::BaseObject& fleet = *world.Players().front()->Base.Find(Start::FIRST_FLEET);
        fleet.Fitted.resize(1), fleet.Slots.resize(std::min<size_t>(fleet.Slots.size(), 1));
    });
}

void TakeShips(GameRun& game) {
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (server::BaseObject& fleet : base.Objects)
            if (fleet.Type == "Fleet") fleet.Fitted.clear(), fleet.Slots.clear();
    });
    game.JoinAnew();
}

void AwaitBattle(GameRun& game) {
    EXPECT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
}

void BeginSiege(GameRun& game) {
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        int id = 96000;
        for (const int building : {Start::BRIDGE, Start::LAB, Start::ORE_MINE}) {
            if (!base.Find(building)) continue;
            base.Objects.push_back({.Id = ++id, .Type = "WEA_REB_MOD_GRP_01_01"});
            base.Find(building)->Fitted = {id}, base.Find(building)->Slots = {"HI_01"};
        }
        base.Fights.push_back({.Fleet = 0, .Enemy = "FLT_22", .Seed = 1});
    });
    Network::Run([&] { game.Server->RunDueWork(); });
}

// Sends raiders to the player's base. They only attack bases with guns, so some are added.
void SendRaiders(GameRun& game, int wave) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        int id = 96500;
        for (const int building : {Start::BRIDGE, Start::ORE_MINE}) {
            if (!base.Find(building) || !base.Find(building)->Fitted.empty()) continue;
            base.Objects.push_back({.Id = ++id, .Type = "WEA_REB_MOD_GRP_01_01"});
            base.Find(building)->Fitted = {id}, base.Find(building)->Slots = {"HI_01"};
        }
        base.RaidWave = wave - 1, base.NextRaid = 1, base.IsRaidSeen = true;
    });
    Network::Run([&] { game.Server->RunDueWork(); });
}

void HurtShips(GameRun& game, float health) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange change(world.Players().front()->Base, game.Server->GetDefinitions());
        for (server::BaseObject& fleet : change.Base.Objects) {
            if (fleet.Type != "Fleet") continue;
            for (const int id : fleet.Fitted)
                if (server::BaseObject* ship = change.Base.Find(id); ship->Type != "EmptyHull")
                    change.Set(*ship, "health", health);
            server::TellFleet(change, fleet);
        }
    });
    game.JoinAnew();
}

void Meet(GameRun& game, std::string_view enemy) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (server::Voyage& voyage : base.Voyages)
            if (voyage.Fleet == Start::FIRST_FLEET) voyage.Battle = voyage.Fleet;
        base.Fights.push_back({.Fleet = Start::FIRST_FLEET, .Enemy = std::string(enemy), .Seed = 3});
    });
    Network::Run([&] { game.Server->RunDueWork(); });
}

void BeginBlitz(GameRun& game, std::string_view enemy) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::KeepLoot(base.Base, Start::FIRST_FLEET, server::RollLoot(base, enemy, 3));
        server::BeginBlitz(base, {.Fleet = Start::FIRST_FLEET, .Enemy = std::string(enemy)});
        game.Server->TellPlayer(*world.Players().front(), base.Lines);
    });
}

void Win(GameRun& game) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(battle) << "There is no battle";
    ASSERT_TRUE(game.RunUntil([&] { return battle->CurrentState() == CombatState::Begun; }));
    Network::Run([&] {
        battle::Battle& fight = game.Server->GetBattles().Find(battle->BattleId())->Fight;
        const auto isOwn = [&](const auto& ship) {
            return fight.Fleets[ship->Fleet].Player == Config::Inst().USER_ID_INT;
        };
        const auto own = std::ranges::find_if(fight.Ships, isOwn);
        for (const auto& ship : fight.Ships)
            if (ship->Side != (*own)->Side) ship->Burn = 1e9f, ship->BurnUntil = 1e9, ship->BurntBy = own->get();
    });
}

void Endure(GameRun& game) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(battle) << "There is no battle";
    Network::Run([&] {
        for (const auto& ship : game.Server->GetBattles().Find(battle->BattleId())->Fight.Ships)
            ship->Health *= 20, ship->Full *= 20;
    });
}

void GiveArmada(GameRun& game) {
    static const struct {
        std::string_view Hull;
        std::vector<std::pair<std::string, std::string>> Parts;
    } SHIPS[] = {{"HUL_REB_BAT_MET_01",
                     {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"HB_02", "WEA_REB_HUL_SPE_03_01"},
                         {"LB_01", "WEA_REB_HUL_GRA_02_01"}, {"LB_02", "WEA_REB_HUL_PYR_01_01"},
                         {"HI_01", "SHI_REB_HUL_SPE_02_01"}, {"SP_01", "TAC_REB_HUL_REP_01"}}},
        {"HUL_REB_CRU_MET_01",
            {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"LB_01", "WEA_REB_HUL_GRA_02_01"},
                {"HI_01", "SHI_REB_HUL_SPE_01_01"}}},
        {"HUL_REB_CAR_MET_01",
            {{"HA_01", "WEA_REB_HUL_ALI_02_01"}, {"HA_02", "WEA_REB_HUL_ALI_02_01"},
                {"LB_01", "WEA_REB_HUL_GRA_02_01"}}}};

    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        int id = 95000;
        for (size_t place = 0; const auto& [hull, parts] : SHIPS) {
            server::BaseObject ship{.Id = ++id, .Type = std::string(hull), .Values = {{"health", 1.0f}}};
            for (const auto& [slot, part] : parts) {
                base.Objects.push_back({.Id = ++id, .Type = part});
                ship.Fitted.push_back(id), ship.Slots.push_back(slot);
            }
            base.Find(Start::FIRST_FLEET)->Fitted[place++] = ship.Id;
            base.Objects.push_back(std::move(ship));
        }
    });
}

const PlayedStep BATTLE_ROWS[] = {
    {"fight ENEMY", "sends the first fleet against an enemy, such as FLT_02 or BASE_2",
        [](GameRun&, const std::string& enemy) {
            doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight," + enemy);
        }},
    {"fight-on-map ENEMY", "the same while that fleet is on a map", Meet},
    {"battle", "waits until a battle is shown", AwaitBattle},
    {"win", "destroys all enemies in the battle", Win},
    {"tough-ships", "gives all ships in the battle twenty times their health", Endure},
    {"leave", "leaves the battle", [](GameRun& game) { doors::Views::LeaveBattle(), game.Wait(3); }},
    {"raid", "raids the player's base, in a battle that ends at once", [](GameRun& game) { game.Raid(); }},
    {"raiders WAVE", "sends raiders as the game itself does, 1 to 7; a player's first raid is 1", SendRaiders},
    {"siege", "begins a raid that lasts, on a base with three guns", BeginSiege},
    {"blitz ENEMY", "offers a blitz, as if the first fleet had just beaten that enemy", BeginBlitz},
    {"more-ships COUNT", "adds so many ships to the first fleet", GiveCrowd},
    {"one-ship", "leaves one ship in the first fleet", LeaveOneShip},
    {"no-ships", "takes the ships out of all fleets; reloads the base", TakeShips},
    {"ship-health HEALTH", "sets the health of all ships in fleets, from 0 to 1; reloads the base", HurtShips},
    {"armada", "gives the first fleet large ships with lances, shields and squadrons", GiveArmada},
    {"gallery", "plays the recording of all that a server can tell of a battle",
        [](GameRun&) { doors::Views::RequestCombatReplayView("gallery"); }},
};

}  // namespace

const StepTable BATTLE_STEPS = {"Battles", BATTLE_ROWS};

}  // namespace qd
