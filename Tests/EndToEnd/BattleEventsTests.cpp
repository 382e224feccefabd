// A battle's server can send news of ships in any order. Effects, icons and sounds must still belong to the right
// ships.
#include "Game/Doors/Hud.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/ViewRequest.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Platform/Base/Random.h"
#include "Platform/Widgets/Widget.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"
#include "Tests/Support/InterfaceStage.h"

namespace qd {
namespace {

using comms::CombatEntityState;
using comms::ShipState;
using Happening = void (*)(ShipState& ship, CombatEntityState& entity, Random& random);

constexpr int SHIPS = 3;
constexpr Happening EVENTS[] = {
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.health = random.Range(0.05f, 1.f), entity.hit = CombatEntityState::HitState::HIT_BY_PROJECTILE;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.shieldHealth = random.Unit() < 0.5f ? 0.f : 1.f, entity.shieldOverloaded = random.Unit() < 0.3f;
    },
    [](ShipState& ship, CombatEntityState&, Random& random) {
        ship.x = random.Range(-500.f, 500.f), ship.y = random.Range(-500.f, 500.f),
        ship.rotation = random.Range(-3.f, 3.f), ship.movement = ShipState::MovementStatus::MOVING;
    },
    [](ShipState& ship, CombatEntityState&, Random&) { ship.movement = ShipState::MovementStatus::NONE; },
    [](ShipState& ship, CombatEntityState&, Random&) {
        ship.x = 300, ship.y = 300, ship.rotation = 0, ship.movement = ShipState::MovementStatus::WARPING,
        ship.warpTime = 400;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        comms::ComponentState& gun = entity.components.Add();
        gun.index = random.Range(0, 3), gun.componentid = "WEA_REB_HUL_GRA_01_01", gun.slotid = "LB_01",
        gun.modmaxrange = 400.f;
        gun.fire = random.Unit() < 0.5f ? comms::ComponentState::FireStatus::FS_BEFORE
                                        : comms::ComponentState::FireStatus::FS_FIRE,
        gun.beforeFireMaxTime = 1.f;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.effectIcons.Add().iconId = random.Unit() < 0.5f ? "DEBUFF_STASIS" : "DEBUFF_VULNERABLE_3";
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        comms::DotStack& stack = entity.dotStacks.Add();
        stack.id = "1", stack.command = random.Range(0, 3), stack.interval = 1.f, stack.damageType = "pyro",
        stack.numTicks = 3, stack.intervalRatio = 0.5f;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        comms::ConditionalTrigger& trigger = entity.conditionalTriggers.Add();
        trigger.triggerId = "LAST_STAND", trigger.componentId = "TAC_REB_HUL_LST_01";
        if (random.Unit() < 0.5f) trigger.buildup = 0.5f;
        else trigger.duration = 2.f, trigger.countdown = true;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.armorHealTargetX = 0.f, entity.armorHealTargetY = 100.f,
        entity.armorHealTargetId = random.Range(1, SHIPS), entity.armorHealthGained = 0.1f;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        comms::DamageAllocation& part = entity.damageAllocations.Add();
        part.target = random.Range(1, SHIPS), part.amount = 10.f;
    },
    [](ShipState&, CombatEntityState& entity, Random&) {
        entity.onShieldDeathWeapon = "WEA_REB_HUL_PYR_03_01", entity.shieldDeathWeaponWarmupTime = 1500;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.phaseSyncEffect = random.Unit() < 0.5f ? "shipfx/ship_con_trigger_01" : "";
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.phaseScreen.Make().active = random.Unit() < 0.5f, entity.phaseScreen.Make().initialMaxHealth = 100,
        entity.shieldType = 3;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.primeShift.Make().active = random.Unit() < 0.5f;
    },
    [](ShipState&, CombatEntityState& entity, Random&) {
        entity.parentSpawnEffect = "warps/out", entity.spawnIdle = 1.f;
    },
    [](ShipState&, CombatEntityState& entity, Random& random) {
        entity.aggroIdle = random.Unit() < 0.5f, entity.aggroRadius = 300.f;
    },
};

std::string EffectsLeft() {
    std::string names;
    for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
        names += (fx->Params() ? fx->Params()->Name : "part of another") + " ";
    return names;
}

std::string SoundsLeft() {
    std::string names;
    for (const SoundObject* sound : AudioEngine::Inst().UsedChannels())
        if (sound->Request() && sound->Request()->CanRepeat) names += sound->Request()->BankName + " ";
    return names;
}

// Shows a battle whose states come from the test, not from a server.
struct TestBattle {
    void Tell(int own, int enemies,
        const std::function<void(comms::BattleState& state, ShipState& ship, CombatEntityState& entity, int id)>&
            write) {
        comms::BattleState& state = *States->Add();
        state.time = 200, state.serverTime = Now, state.frameNum = static_cast<int>(Now / 200);
        int id = 0;
        for (const bool isOwn : {true, false}) {
            comms::PlayerState& player = state.playerstates.Add();
            player.userid = isOwn ? Config::Inst().USER_ID_INT : 7, player.side = isOwn ? 1 : 2;
            for (int i = 0; i < (isOwn ? own : enemies); ++i) {
                ShipState& ship = player.fleetstate.Make().shipstates.Add();
                ship.entity.Make().serverInd = static_cast<uint32_t>(++id);
                write(state, ship, ship.entity.Make(), id);
            }
        }
        Now += 200;
    }

    void TellWhole(int own, int enemies, const std::function<Vector2(int id)>& placeOf) {
        Tell(own, enemies, [&](comms::BattleState& state, ShipState& ship, CombatEntityState& entity, int id) {
            state.isfullstate = true, state.battleDuration = 600000, state.canEscape = true;
            if (HasBorder) state.battleRadius = 1500.f;
            entity.typeId = id % 3 == 1 ? "HUL_REB_CRU_MET_01" : "HullA", entity.health = 1.f, entity.maxHealth = 500,
            entity.shieldHealth = HasShields ? 1.f : 0.f;
            if (HasShields) entity.shieldType = 1;
            ship.x = placeOf(id).x, ship.y = placeOf(id).y, ship.rotation = 0.f;
        });
    }

    void Pass(int frames) {
        constexpr float FRAME = 1 / 60.f;
        for (int i = 0; i < frames; ++i) {
            if (Time) Time->Advance(FRAME);
            Battle->Update(FRAME);
            Shown.RunFrames(1);
        }
    }

    void Show() {
        Pass(2);
        doors::Views::RequestView(
            {.Kind = ViewType::Combat, .Make = [this] { return New<CombatView>(*Battle, CombatInitParams()); }});
        ASSERT_TRUE(Shown.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
            << Shown.Log.Lines();
        Time.emplace(Clock::UnixMilliseconds());
        Shown.Speed = 0;
    }

    bool RunUntilShown(size_t ships) {
        return Shown.RunUntil([&] { return Pass(1), CombatView::Current()->AllShips().size() == ships; }, 5);
    }

    GameRun& Shown;
    const Ref<FakeBattleStates> States = New<FakeBattleStates>();
    const Ref<CombatController> Battle = New<CombatController>(
        New<NullBattleComms>(), States, BattleStart{.BattleId = "9"});
    bool HasBorder = true, HasShields = true;
    uint32_t Now = 0;
    std::optional<Clock::Manual> Time = std::nullopt;  // set when the view is open
};

}  // namespace

TEST(BattleEvents, EffectsAndSoundsEndWithTheBattle) {
    GameRun game(GameRun::NoLatency);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    TestBattle battle{game};
    Random random(5);
    size_t mostEffects = 0;
    for (int round = 0; round < 4; ++round) {
        SCOPED_TRACE(round);
        battle.TellWhole(SHIPS - 1, 1, [](int id) { return Vector2(id * 200, 0); });
        if (round == 0) battle.Show();
        ASSERT_TRUE(battle.RunUntilShown(SHIPS));
        const std::vector<WeakRef<Ship>> ships = CombatView::Current()->AllShips();
        for (int step = 0; step < 60; ++step) {
            battle.Tell(SHIPS - 1, 1, [&](comms::BattleState&, ShipState& ship, CombatEntityState& entity, int) {
                if (random.Unit() < 0.5f)
                    EVENTS[random.Range(0, static_cast<int>(std::size(EVENTS)) - 1)](ship, entity, random);
            });
            battle.Pass(12);
            mostEffects = std::max(mostEffects, FxManager::Inst().GetNumObjects());
            for (const WeakRef<Ship>& ship : ships) {
                ASSERT_TRUE(ship);
                EXPECT_TRUE(std::isfinite(ship->Pos().x + ship->Pos().y + ship->Pos3.x + ship->Rot3.w)) << step;
            }
        }
        battle.Tell(SHIPS - 1, 1, [&](comms::BattleState&, ShipState&, CombatEntityState& entity, int id) {
            if (id == round % SHIPS + 1) entity.hasEscaped = true;
            else entity.health = 0.f;
        });
        for (int i = 0; i < 30; ++i) battle.Tell(SHIPS - 1, 1, [](auto&&...) {}), battle.Pass(12);
        EXPECT_TRUE(CombatView::Current()->AllShips().empty());
        for (const WeakRef<Ship>& ship : ships) EXPECT_FALSE(ship.Hold());
        EXPECT_EQ(EffectsLeft(), "");
        EXPECT_EQ(SoundsLeft(), "");
        EXPECT_FALSE(InterfaceStage::Find("DotStatusEffect(Clone)"));
        battle.Battle->Clear();
        battle.Now = 0;
    }
    EXPECT_GT(mostEffects, 15u);
}

// The server has reported a ship's effects before the player opened the battle. They must be visible all the same.
TEST(BattleEvents, EarlierEffectsAreVisibleWhenABattleOpens) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    TestBattle battle{game};
    const auto burn = [&](uint32_t command) {
        battle.Tell(1, 1, [&](comms::BattleState&, ShipState&, CombatEntityState& entity, int id) {
            if (id != 1) return;
            comms::DotStack& stack = entity.dotStacks.Add();
            stack.id = "1", stack.command = command, stack.numTicks = 3, stack.intervalRatio = 0.f;
            if (command == 0) stack.interval = 1.f, stack.damageType = "pyro";
            if (command == 0) entity.phaseSyncEffect = "shipfx/ship_con_trigger_01";
        });
    };
    battle.TellWhole(1, 1, [](int id) { return Vector2(id * 200, 0); });
    burn(0);
    for (int i = 0; i < 5; ++i) burn(2), battle.Pass(12);
    battle.Show();
    ASSERT_TRUE(battle.RunUntilShown(2));
    EXPECT_NE(EffectsLeft().find("ship_con_trigger_01"), std::string::npos);
    for (int i = 0; i < 10; ++i) burn(2), battle.Pass(12);
    const SceneObject* icon = InterfaceStage::Find("DotStatusEffect(Clone)/Root");
    ASSERT_TRUE(icon);
    EXPECT_EQ(icon->Get<Widget>()->Alpha(), 1);
}

// A ship that is still flying into the battle has no position yet, so its icons are hidden.
TEST(BattleEvents, StatusIconsAppearOnceAnArrivingShipHasAPosition) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    TestBattle battle{game};
    battle.TellWhole(1, 1, [](int id) { return Vector2(id * 200, 0); });
    battle.Show();
    ASSERT_TRUE(battle.RunUntilShown(2));
    int states = 0;
    const auto icons = [&](int until) {
        for (; states < until; ++states) {
            battle.Tell(1, 1, [&](comms::BattleState&, ShipState& ship, CombatEntityState& entity, int id) {
                if (id != 2) return;
                entity.effectIcons.Add().iconId = "DEBUFF_STASIS";
                if (states == 0)
                    ship.x = 300, ship.y = 300, ship.rotation = 0, ship.movement = ShipState::MovementStatus::WARPING,
                    ship.warpTime = 3000;
            });
            battle.Pass(12);
        }
        return std::ranges::count_if(FxManager::Inst().Objects(), [](const Ref<FxObject>& fx) {
            return fx->IsVisible() && fx->Params() && fx->Params()->Name.find("status/slow") != std::string::npos;
        });
    };
    EXPECT_EQ(icons(10), 0);
    EXPECT_EQ(icons(30), 1);
}

// The server reports a ship's shield late and without its kind. The ship must still get a bar for it, and its icons
// must move up.
TEST(BattleEvents, LateShieldWithoutKindStillGetsABar) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    TestBattle battle{game};
    battle.HasShields = false;
    battle.TellWhole(1, 1, [](int id) { return Vector2(id * 200, 0); });
    battle.Show();
    ASSERT_TRUE(battle.RunUntilShown(2));
    const auto heightOfIcon = [&](float shield) {
        for (int i = 0; i < 15; ++i) {
            battle.Tell(1, 1, [&](comms::BattleState&, ShipState&, CombatEntityState& entity, int id) {
                if (id != 1) return;
                comms::DotStack& stack = entity.dotStacks.Add();
                stack.id = "1", stack.command = 2, stack.numTicks = 3, stack.intervalRatio = 0.f;
                entity.shieldHealth = shield;
            });
            battle.Pass(12);
        }
        const SceneObject* icon = InterfaceStage::Find("DotStatusEffect(Clone)");
        return icon ? GameRun::PixelOf(*icon).y : 0;
    };
    const float without = heightOfIcon(0);
    EXPECT_GT(without, 0);
    EXPECT_NEAR(heightOfIcon(0), without, 0.5f);
    EXPECT_GT(std::abs(heightOfIcon(1) - without), 2);
    steps.TakeHeard();
    heightOfIcon(0);
    EXPECT_NE(steps.TakeHeard().find("shielddestroyed"), std::string::npos);
}

// A ship that the enemy controls ignores the player's orders. All others must fly as far as the player points: this
// battle has no border.
TEST(BattleEvents, ShipsAndCameraMoveFreelyInABattleWithoutBorder) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    TestBattle battle{game};
    constexpr int OWN = 2, CONTROLLED = 2;
    battle.HasBorder = false;
    battle.TellWhole(OWN, 1, [](int id) { return Vector2(id * 200, 0); });
    battle.Show();
    ASSERT_TRUE(battle.RunUntilShown(OWN + 1));
    for (int i = 0; i < 5; ++i) {
        battle.Tell(OWN, 1, [](comms::BattleState&, ShipState&, CombatEntityState& entity, int id) {
            if (id == CONTROLLED) entity.isInMindControlEffect = true;
        });
        battle.Pass(12);
    }
    const CombatView& view = *CombatView::Current();
    const Vector2 far = view.Area().Bounds().Max() * 3.f;
    view.Orders().MoveSelectedShipsToLocation(far);
    EXPECT_FALSE(view.GetShipFromId(CONTROLLED)->OrderLine().Goal());
    const std::optional<Vector2> goal = view.GetShipFromId(1)->OrderLine().Goal();
    EXPECT_LT(distance(goal.value_or(Vector2()), far), 1);
    view.GetScrollCamera()->JumpTo(far);
    EXPECT_LT(distance(view.GetScrollCamera()->CurrentGamePos(), far), 1);
}

TEST(BattleEvents, OverlappingShipsAreDrawnSideBySide) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    TestBattle battle{game};
    constexpr int OWN = 8, ENEMIES = 7;
    battle.TellWhole(OWN, ENEMIES, [](int id) { return Vector2(id % 4 * 20, id / 4 * 15); });
    battle.Show();
    ASSERT_TRUE(battle.RunUntilShown(OWN + ENEMIES));
    for (int i = 0; i < 25; ++i) battle.Tell(OWN, ENEMIES, [](auto&&...) {}), battle.Pass(12);
    const auto& ships = CombatView::Current()->AllShips();
    float nearest = 1e9f, farthest = 0;  // as shares of the ships' lengths
    for (const WeakRef<Ship>& one : ships) {
        farthest = std::max(farthest, length(one->DisplayOffset()) / one->Length());
        for (const WeakRef<Ship>& other : ships)
            if (one.Get() != other.Get())
                nearest = std::min(nearest,
                    length((one->Pos() - other->Pos()) * Vector2(1, 1.4f)) / ((one->Length() + other->Length()) / 2));
    }
    EXPECT_GT(nearest, 0.7f);
    EXPECT_LT(farthest, 2);
}

}  // namespace qd
