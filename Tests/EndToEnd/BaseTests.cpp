// Tests the player's base: from the server to the screen, and from the player's orders back to the server.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Data/StatusFxParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Entity/BaseModule.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableTexts.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

int Number(const char* path) { return Context::Root().GetValueOrElse(path, -1); }

ModuleController* ModuleOf(std::string_view id) { return doors::RootView::Base()->FindObj<ModuleController>(id); }

void PressUpgrade(const std::string& id) { doors::RootView::BaseComms()->Upgrade(id, false); }

void Say(GameRun& game, std::string lines) {
    game.Server->ForPlayers([=](server::GatewaySession& session) { session.SendLines(lines); });
}

}  // namespace

TEST(Base, FollowsMessagesOfTheServer) {
    GameRun game(GameRun::NoLatency);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();

    // A feature is off until the server turns it on.
    constexpr int MODULE_VERSION = doors::RootView::FLAG_MODULE_VERSION;
    Say(game, "t,900,GameFeatures\ni,900,module_version,3\ni,900,nobody_knows,3\n");
    EXPECT_TRUE(game.RunUntil([] { return doors::RootView::FeatureState(MODULE_VERSION) == 3; })) << game.Log.Lines();
    EXPECT_EQ(doors::RootView::FeatureState(doors::RootView::FLAG_UDP_MODE), 0);

    // The client confirms all events that the server has kept for it together. Later events are confirmed once a frame.
    const size_t confirmed = game.CountInSession("cfe");
    Say(game, "vx\n");
    EXPECT_TRUE(game.RunUntil([&] { return game.CountInSession("cfe") == confirmed + 1; }));
    Say(game, "vp,1,2,|,-1,c,7\nvp,2,3,|,-1,unheard\nvp,3\n");
    EXPECT_TRUE(game.RunUntil([] { return Number("dialog.baseInCombat") == 1; })) << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([&] { return game.CountInSession("cfe") == confirmed + 2; }));
    Say(game, "v,-1,ce,7\n");
    EXPECT_TRUE(game.RunUntil([] { return Number("dialog.baseInCombat") == 0; }));
    game.RunFrames(20);
    EXPECT_EQ(game.CountInSession("cfe"), confirmed + 2);

    // While such an object exists, a session without input doesn't end. It is used while the player pays or reads
    // something outside of the game.
    Ref<Disposable> lock = doors::Session::CreateTimeoutLock();
    EXPECT_TRUE(doors::Session::IsTimeoutLocked());
    lock = nullptr;
    game.RunFrames(1);
    EXPECT_FALSE(doors::Session::IsTimeoutLocked());
}

// When the player empties several mines that are close together, the yield of each must be readable.
TEST(Base, YieldsOfNeighbouringMinesAreReadable) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.Wait(0.5);
    const Ref<ModuleController> bridge = doors::RootView::Base()->GetMainBaseObject<ModuleController>("Outpost");
    auto* place = dynamic_cast<BaseModule*>(
        dynamic_cast<BaseView*>(ISceneView::Current())->GetEntityFromController(*bridge));
    ASSERT_TRUE(place);
    for (const int amount : {85, 12115, 70}) {
        BaseModule::OnBanked.Raise(*place, amount);
        game.Wait(0.1);
    }
    const std::string all = GameRun::Texts();
    EXPECT_TRUE(all.find("+85") != all.npos && all.find("+12,115") != all.npos && all.find("+70") != all.npos) << all;
    EXPECT_EQ(UnreadableTexts(*InterfaceStage::Find("Scene/Markers")), "");
    PlayedSteps(game).Play("tap Fleets; wait 3");
    for (const int amount : {31, 32}) BaseModule::OnBanked.Raise(*place, amount);
    game.RunFrames(2);
    EXPECT_EQ(UnreadableTexts(*InterfaceStage::Find("Scene/Markers")), "")
        << "amounts must not overlap while a dialog covers the base";
}

namespace {
struct Witness : ZelObject {
    void OnPast() { ++Told; }

    int Told = 0;
};
}  // namespace

TEST(Base, ShowsItsBuildingsAgainAfterAReload) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view) << "the current view must be the base";
    // Shows each planet that the definitions contain behind the base.
    for (const std::string_view key : Context::Root().Exists("objects")->Keys())
        view->ShowPlanet(Context::Root().Exists("objects." + std::string(key)));
    const auto bridge = [] { return Ref(doors::RootView::Base()->GetMainBaseObject("Outpost")); };
    ASSERT_TRUE(game.RunUntil([&] { return bridge() && view->GetEntityFromController(*bridge()); }))
        << game.Log.Lines();
    const Vector2 place = view->GetEntityFromController(*bridge())->Area().Center();
    EXPECT_TRUE(game.RunUntil([&] { return distance(view->GetScrollCamera()->CurrentGamePos(), place) < 1; }))
        << "the camera must begin at the bridge";

    // A tap must find the building at that place.
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    const Vector2 finger(view->GetScrollCamera()->GameCamera()->WorldToScreen({place, 0}));
    Input::Shared().PressFinger(1, finger);
    Input::Shared().ReleaseFinger(1, finger);
    EXPECT_TRUE(game.RunUntil([&] { return view->GetEntityFromController(*bridge())->IsSelected(); }));

    const auto witness = New<Witness>();
    doors::RootView::OnPersistentNotification.Add<&Witness::OnPast>(witness.Get());
    doors::RootView::Base()->ReloadBase();
    Say(game, "vp,1,2,|,-1,unheard\n");
    EXPECT_TRUE(game.RunUntil([&] { return witness->Told == 1; }))
        << "the notification must be delivered once the base is loaded";
    ASSERT_TRUE(bridge());
    EXPECT_TRUE(game.RunUntil([&] { return view->GetEntityFromController(*bridge()); }));
    EXPECT_TRUE(game.RunUntil([&] { return view->GetEntityFromController(*bridge())->HasDisplay(); }))
        << "the bridge must get its picture";
}

TEST(Base, PlayerCanMoveBuildings) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view);
    // The lab covers 2 x 2 cells.
    const auto lab = [] { return doors::RootView::Base()->FindObj<ModuleController>(Id::LAB); };
    const auto entity = [&] {
        return lab() ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*lab())) : nullptr;
    };
    ASSERT_TRUE(game.RunUntil([&] {
        return entity() && entity()->HasDisplay() && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    const auto onScreen = [&](const Vector2& cell) {
        return Vector2(view->GetScrollCamera()->GameCamera()->WorldToScreen(
            {view->Iso().cartGridToIsoCellCenter(cell, {2, 2}), 0}));
    };

    Vector2 seen(0);  // the position on the screen; the camera may still be moving
    ASSERT_TRUE(game.RunUntil([&] {
        const Vector2 before = std::exchange(seen, onScreen({16, 4}));
        return before == seen && Rect(0, 0, Screen::Width(), Screen::Height()).Contains(seen);
    }));

    const auto countOrders = [&] {
        const std::string heard = game.Server->GetTranscript().Text();
        size_t count = 0;
        for (size_t place = 0; (place = heard.find("c 33 m", place)) != heard.npos; ++place) ++count;
        return count;
    };

    const Vector2 start(16, 4);

    const struct {
        const char* What;
        Vector2 To;
        bool IsFree;
    } ROWS[] = {{"onto the bridge", {13, 5}, false}, {"over its own old cells", {16, 5}, true},
        {"to free ground", {16, 7}, true}, {"back to its first place", start, true},
        {"to its last place", {15, 10}, true}};

    Vector2 at = start;
    for (const auto& row : ROWS) {
        ASSERT_EQ(lab()->GridPos(), at) << row.What;
        const size_t orders = countOrders();
        Input::Shared().PressFinger(1, onScreen(at));
        ASSERT_TRUE(game.RunUntil([&] { return entity()->IsMoving(); })) << row.What;
        Input::Shared().MoveFinger(1, onScreen(row.To));
        EXPECT_TRUE(game.RunUntil([&] { return entity()->GetFootprint()->GridPos() == row.To; })) << row.What;
        EXPECT_EQ(entity()->GetFootprint()->Legal(), row.IsFree) << row.What;
        Input::Shared().ReleaseFinger(1, onScreen(row.To));
        EXPECT_TRUE(game.RunUntil([&] { return !entity()->IsMoving(); })) << row.What;
        EXPECT_EQ(std::ranges::any_of(FxManager::Inst().Objects(),
                      [](const Ref<FxObject>& fx) {
                          return fx->Params() && fx->Params()->Name.find("modules/placed") != std::string::npos;
                      }),
            row.IsFree)
            << row.What;
        if (row.IsFree) at = row.To;
        EXPECT_EQ(lab()->GridPos(), at) << row.What;
        EXPECT_EQ(entity()->Pos(), view->Iso().cartGridToIsoCellCenter(at)) << row.What;
        if (!row.IsFree) game.RunFrames(50);
        EXPECT_TRUE(game.RunUntil([&] { return countOrders() == orders + row.IsFree; })) << row.What;
    }
    doors::Session::ReloadGame("to see what the server has kept");
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([&] { return lab() && lab()->GridPos() == at; })) << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] { return Number("objects.RES_HUL_REB_LBR_MET_02.cost.Time") == 33; }))
        << "discounts must apply again after a reload";
}

TEST(Base, UpgradedBuildingChangesItsLookAtOnce) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto look = []() -> std::string {
        const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
        const auto* bridge = view && ModuleOf(Id::BRIDGE)
            ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*ModuleOf(Id::BRIDGE)))
            : nullptr;
        return bridge && bridge->GetVisualParams() ? bridge->GetVisualParams()->ResourceName : "";
    };
    ASSERT_TRUE(game.RunUntil([&] { return !look().empty(); })) << game.Log.Lines();
    game.Wait(0.5);  // until the camera has stopped
    const std::string before = look();
    Say(game, "v,30,uc,MOD_REB_POP_01\n");
    EXPECT_TRUE(game.RunUntil([&] { return look() != before && !look().empty(); })) << before;
}

// Content can name an effect that shows the progress of work, though none of the game's buildings has one. It must end
// together with the work, no matter how fast that is.
TEST(Base, WorkEffectsNamedByContentAppearAndEnd) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("set Ore 20000");
    auto& params = const_cast<ModuleStatusFxParams&>(
        *Template::Find("GameAssets/Modules/StatusFx/Work")->Root().Get<ModuleStatusFxParams>());
    auto& work = params.m_ProgressFxConditions.emplace_back();
    work.Condition = NamedCondition("[stateTag]==['upgrade']");
    work.FxName = "modules/finished";
    work.AnimationTime = 10;
    const auto fx = [] {
        const auto& all = FxManager::Inst().Objects();
        const auto found = std::ranges::find_if(all, [](const auto& each) {
            return (each->Flags & FxObject::UserSequencerTime) && !(each->Flags & FxObject::Dead);
        });
        return found == all.end() ? nullptr : found->Get();
    };
    game.Wait(0.5);
    EXPECT_FALSE(fx());
    PressUpgrade(Id::BRIDGE);
    ASSERT_TRUE(game.RunUntil([&] { return fx() != nullptr; }, 5)) << game.Log.Lines();
    const float begun = fx()->SequencerTime;
    player.Play("pass 20; wait 1");
    ASSERT_TRUE(fx());
    EXPECT_GT(fx()->SequencerTime, begun + 3);
    EXPECT_LT(fx()->SequencerTime, work.AnimationTime);
    player.Play("finish");
    EXPECT_TRUE(game.RunUntil([&] { return !fx(); }, 5));
}

TEST(Base, MouseWheelZoomsOverMarkers) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("set Ore 20000; close");
    PressUpgrade(Id::BRIDGE);
    ScrollCamera& scroll = *ISceneView::Current()->GetScrollCamera();
    scroll.SetZoom(0.5f);
    game.Wait(1);
    const auto* marker = InterfaceRoot::All().front()->Object().GetInSubtree<ModuleMarker>();
    ASSERT_TRUE(marker && marker->Object().GetInSubtree<Sprite>());
    Input::Shared().MoveMouse(GameRun::PixelOf(marker->Object().GetInSubtree<Sprite>()->Object()));
    game.RunFrames(2);
    EXPECT_TRUE(Pointer::Shared().LastHit().Object);
    Input::Shared().TurnWheel(1);
    game.RunFrames(30);
    EXPECT_LT(scroll.GetZoom(), 0.45f);
}

TEST(Base, PlacesNewBuildingsWhereThereIsRoom) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view);
    BaseOrders::ConstructModule("StorageA", BaseOrders::Missing::IS_REFUSED, BaseOrders::BuildSpeed::USUAL);
    const auto look = [&]() -> std::string {
        for (const auto& module : doors::RootView::Base()->FindAllObjectsOf<ModuleController>())
            if (const auto* entity = dynamic_cast<BaseModule*>(view->GetEntityFromController(*module));
                entity && module->Node().GetValueOrElse("type.type", "") == "StorageA")
                return module->IsPlacement() ? "announced" : entity->CurrentVisualState();
        return "";
    };
    EXPECT_TRUE(game.RunUntil([&] { return look() == "building"; })) << look() << game.Log.Lines();
}

TEST(Base, StaysVisibleHoweverFarItIsScrolled) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
    ASSERT_TRUE(view);
    const float side = 20 * view->Iso().TileSize();
    for (const Vector2& corner : {Vector2(-1e6f), Vector2(-1e6f, 1e6f), Vector2(1e6f, -1e6f), Vector2(1e6f)}) {
        view->GetScrollCamera()->JumpTo(corner);
        const Vector2 middle = view->Iso().isoToCart(view->GetScrollCamera()->CurrentGamePos());
        EXPECT_TRUE(glm::all(glm::greaterThan(middle, Vector2(-side / 4)))
            && glm::all(glm::lessThan(middle, Vector2(side * 5 / 4))))
            << middle.x << " " << middle.y;
    }
}

TEST(Base, BuildingWithoutRoomAppearsOnceThereIsSome) {
    GameRun game([](server::ServerOptions&, server::World& world) {
        int id = 95000;
        for (int x = 1; x < 20; x += 2)  // leaves only single free cells
            for (int y = 1; y < 20; y += 2)
                world.Starter().Objects.push_back({.Id = ++id, .Type = "AST_REB_01", .At = {x, y}});
    });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto* view = dynamic_cast<const BaseView*>(ISceneView::Current());
    const auto* bridge = doors::RootView::Base()->GetMainBaseObject("Outpost");
    ASSERT_TRUE(view && bridge && game.RunUntil([&] { return view->GetEntityFromController(*bridge); }))
        << game.Log.Lines();
    BaseOrders::ConstructModule("StorageA", BaseOrders::Missing::IS_REFUSED, BaseOrders::BuildSpeed::USUAL);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look().ends_with("NOROOM"); })) << game.Look() << game.Log.Lines();
    game.Press("ok");
    const auto storage = [] {
        return doors::RootView::Base()->FindObj<ModuleController>(
            [](const ModuleController& module) { return module.Node().GetValueOrElse("type.type", "") == "StorageA"; });
    };
    const auto drop = [&] {
        BaseModule::OnModulePlaced.Raise(dynamic_cast<BaseModule&>(*view->GetEntityFromController(*bridge)));
    };
    drop();
    game.RunFrames(60);
    EXPECT_EQ(game.Look(), "live") << "the message must not appear again";
    EXPECT_TRUE(storage()->IsPlacement());
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            std::erase_if(
                player->Base.Objects, [](const server::BaseObject& object) { return object.Type == "AST_REB_01"; });
    });
    for (const auto& asteroid : doors::RootView::Base()->FindAllObjectsOf<BonusNodeController>())
        if (asteroid->Node().GetValueOrElse("type.type", "") == "AST_REB_01") asteroid->SetGridPos({0, 0});
    drop();
    EXPECT_TRUE(game.RunUntil([&] { return !storage()->IsPlacement(); })) << game.Log.Lines();
}

TEST(Base, WorkIsCancelledOnceThePlayerConfirms) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return ModuleOf(Id::BRIDGE) != nullptr; })) << game.Log.Lines();
    const std::string bridge = Context::Root().GetValueOrElse("instances.base.Outpost.Id", "");
    const int ore = Number("instances.base.Ore.cur");
    const auto isBusy = [] {
        return Context::Root().GetValueOrElse("instances.base.Outpost.stateTag", "") == "upgrade";
    };
    PressUpgrade(bridge);
    ASSERT_TRUE(game.RunUntil(isBusy)) << game.Log.Lines();
    for (const char* answer : {"no", "yes"}) {
        EXPECT_TRUE(isBusy());
        BaseOrders::OnCancelProcess(*ModuleOf(bridge));
        game.Press(answer);
        game.RunFrames(10);
    }
    EXPECT_TRUE(game.RunUntil([&] { return !isBusy() && Number("instances.base.Ore.cur") == ore; }))
        << game.Log.Lines();
}

TEST(Base, RefusedUpgradeGivesItsReasonAndThePlayerCanQuit) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return ModuleOf(Id::BRIDGE) != nullptr; })) << game.Log.Lines();
    PressUpgrade(Context::Root().GetValueOrElse("instances.base.Outpost.Id", ""));
    ASSERT_TRUE(game.RunUntil([] {
        return Context::Root().GetValueOrElse("instances.base.Outpost.stateTag", "") == "upgrade";
    })) << game.Log.Lines();
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,34,ad,busy\n"); });
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "busy"; })) << game.Log.Lines();
    game.Press("ok");
    EXPECT_EQ(game.Run(), "live");

    Normal::CloseCurrentVisibleFullscreenDialog();  // presses the Back key while no dialog is open
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "quitgame"; })) << game.Log.Lines();
    game.Press("cancel");
    EXPECT_EQ(game.Run(), "live");
}

// Reports of errors contain the log, so it mustn't contain what players write to each other.
TEST(Base, KeepsPlayersMessagesOutOfTheLog) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->ForPlayers(
        [](server::GatewaySession& session) { session.SendLines("conv client 5 SECRET\nfriend client 5 SECRET\n"); });
    doors::RootView::BaseComms()->SendChatCommand("say SECRET");
    ASSERT_TRUE(game.RunUntil([&] { return game.Log.Lines().find("friend client 8 bytes") != std::string::npos; }))
        << game.Log.Lines();
    EXPECT_EQ((game.Log.Lines() + game.Log.Reports()).find("SECRET"), std::string::npos) << game.Log.Lines();
}

TEST(Base, UpgradeContinuesWhileTheGameReloads) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return ModuleOf(Id::BRIDGE) != nullptr; })) << game.Log.Lines();
    const std::string bridge = Context::Root().GetValueOrElse("instances.base.Outpost.Id", "");
    const int ore = Number("instances.base.Ore.cur"), price = Number("instances.base.Outpost.type.upgradesTo.cost.Ore");
    ASSERT_GT(price, 0);
    ASSERT_EQ(Number("instances.base.Outpost.type.level"), 1);

    PressUpgrade(bridge);
    const auto isBusy = [] {
        return Context::Root().GetValueOrElse("instances.base.Outpost.activeProcess.duration", 0.0f) > 0;
    };
    ASSERT_TRUE(game.RunUntil(isBusy)) << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([&] { return Number("instances.base.Ore.cur") == ore - price; }))
        << Number("instances.base.Ore.cur");
    EXPECT_EQ(Context::Root().Process("[buildqueues.build.buildingId]"), bridge);

    doors::Session::ReloadGame("in the middle");
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil(isBusy)) << game.Log.Lines();
    EXPECT_EQ(game.CountInSession("vb 1"), 1u);

    game.Speed = 2.5;
    // the client's clock reaches the end a little later
    EXPECT_TRUE(game.RunUntil([&] { return Number("instances.base.Outpost.type.level") == 2 && !isBusy(); }, 90))
        << game.Log.Lines();
    EXPECT_EQ(Number("instances.base.Ore.cur"), ore - price);
    EXPECT_EQ(Context::Root().Process("[buildqueues.build.type]"), "none");
}

static void Speak() { doors::Popups::Add({.Tag = "speech", .Title = "Speech", .Buttons = {popups::OK}}); }

TEST(Base, OffersRepairAfterARaid) {
    GameRun game;
    PlayedSteps steps(game);
    OpenDialog<PlayerSettingsInitData>();
    EXPECT_TRUE(game.RunUntil([&] { return game.Look() == "PlayerSettings"; }));
    game.Raid();
    const auto hears = [&](std::string_view order) {
        return game.RunUntil([&] { return game.CountInSession(order) > 0; });
    };
    EXPECT_TRUE(hears("\"rs\"")) << "the client must ask for the price of the repair";
    EXPECT_TRUE(game.RunUntil([&] { return game.Log.Lines().find(",ra]") != std::string::npos; }));
    game.RunFrames(10);
    EXPECT_EQ(game.Look(), "PlayerSettings") << "the offer must wait until no dialog covers the base";
    DialogScheduler::Schedule(
        {.Id = "speech", .What = DialogScheduler::Kind::SPEECH, .Open = Call::Make<&Speak>(nullptr)});
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "BaseRepair"; })) << game.Log.Lines();
    EXPECT_EQ(game.Log.Lines().find("Opens by itself: speech"), std::string::npos)
        << "the offer of a repair must open before the speech";
    const auto count = [](std::string_view look) {
        const std::vector<Ref<ModuleController>> modules =
            doors::RootView::Base()->FindAllObjectsOf<ModuleController>();
        return std::ranges::count_if(modules, [&](const Ref<ModuleController>& module) {
            return module->Node().GetValueOrElse("health", 1.f) < 1
                && module->Node().GetValueOrElse("visstate", "") == look;
        });
    };
    const auto damaged = count("normal");
    EXPECT_GT(damaged, 0);
    game.Picture("base-repair");
    game.Press("Cancel");
    EXPECT_TRUE(hears("\"ra\"")) << "without coins, the slow repair must begin";
    EXPECT_TRUE(hears("\"rbr\"")) << "the client must request the report of the attack";
    EXPECT_TRUE(game.RunUntil([&] { return count("repairing") == damaged; })) << game.Log.Lines();
    steps.Play("pass 35");
    EXPECT_TRUE(game.RunUntil([&] { return count("repairing") < damaged; }))
        << "some buildings must be repaired before the others";
}

}  // namespace qd
