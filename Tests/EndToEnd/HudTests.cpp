// Tests the head-up display, with a finger and for a new player.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Session/PowerSaving.h"
#include "Game/UIControllers/Accounts/NameChangeDialogController.h"
#include "Game/UIControllers/Construct/HandheldConstructDialogController.h"
#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Sprite.h"
#include "QDProto/Enumerations.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/LocalServer/Veteran.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

int Mines() {
    int count = 0;
    for (const auto& module : doors::RootView::Base()->FindAllObjectsOf<ModuleController>())
        count += module->Node().GetValueOrElse("type.type", "") == "OreMineA";
    return count;
}

struct HudRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        ASSERT_TRUE(Game.RunUntil([&] { return !doors::Hud::IsLoadingScreenActive(); })) << Game.Log.Lines();
    }

    void Tap(std::string_view path) {
        Game.TapPart(path);
        Look(path);
    }

    void Look(std::string_view name) { Game.Picture("hud-" + std::string(name)); }

    GameRun Game{[](server::ServerOptions&, server::World& world) { GiveSecondBridge(world.Starter()); }};
};

proto::AuthPlatform SignedIn() { return proto::AuthPlatform::gpl; }

bool IsBuildDialogOpen() {
    return UIManager::Inst().GetOpenDialogOfType<HandheldConstructDialogController>() != nullptr;
}

}  // namespace

// The display shows the next task. Tapping it must lead to the dialog, to the building and then to the reward.
TEST_F(HudRun, LeadsANewPlayerThroughTheFirstMission) {
    Tap("Missions/Mission");
    ASSERT_TRUE(Game.RunUntil(IsBuildDialogOpen)) << Game.Log.Lines();
    Game.RunFrames(60);
    Look("Construct");
    const auto mine = []() -> HandheldConstructItemCard* {
        for (auto* card : InterfaceRoot::All().front()->Object().GetAllInSubtree<HandheldConstructItemCard>())
            if (card->Path().ends_with("OreMineA")) return card;
        return nullptr;
    };
    ASSERT_TRUE(Game.RunUntil([&] { return mine() != nullptr; })) << Game.Log.Lines();
    mine()->Object().SetName("MineCard");
    Tap("MineCard/First");
    EXPECT_TRUE(Game.RunUntil([] { return Mines() == 2; })) << Game.Log.Lines();
    EXPECT_FALSE(IsBuildDialogOpen());
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Way/Work") && !InterfaceStage::Find("Way/Go"); }))
        << "the mission must show that the building is under construction";
    Tap("Missions/Mission");
    const auto* building = doors::RootView::Base()->FindObj<ModuleController>(
        [](const ModuleController& module) { return module.GetCurrentStateTag() == "build"; });
    EXPECT_TRUE(building && Game.RunUntil([&] { return doors::Hud::IsCurrentContextTarget(*building); }))
        << "the mission must lead to the building under construction";
    Game.RunFrames(60);
    Look("Building");

    Game.Server->Change(GameRun::NoLatency);
    Game.Speed = 2.5;
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Missions/Reward") != nullptr; }, 90))
        << Game.Log.Lines();
    Game.Wait(1);
    Look("Reward");
    Tap("Missions/Mission");
    EXPECT_TRUE(Game.RunUntil([&] { return InterfaceStage::Find("RewardTile(Clone)") != nullptr; }))
        << "the reward must be shown";

    const auto isAsked = [&] { return InterfaceStage::Find("Answers/Accept") != nullptr; };
    // The server asks for the player's name after the third mission.
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("rnc\n"); });
    ASSERT_TRUE(Game.RunUntil(isAsked)) << Game.Log.Lines();
    InterfaceStage::Find("Answers/Accept")
        ->GetInAncestors<NameChangeDialogController>()
        ->Object()
        .GetInSubtree<InputField>()
        ->Insert("Mira Voss");
    const auto isFree = [&] {
        return InterfaceStage::Find("Answers/Accept")->Get<MultiStateButton>()->ButtonEnabled();
    };
    ASSERT_TRUE(Game.RunUntil(isFree)) << Game.Log.Lines();
    Game.Wait(0.5);
    Tap("Answers/Accept");
    EXPECT_TRUE(Game.RunUntil([&] {
        return Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", "") == "Mira Voss";
    })) << Game.Log.Lines();
    Look("Named");
}

// The text of each mission must fit, even in a language that needs more words.
TEST_F(HudRun, LongMissionTextsFit) {
    const Context& texts = *Context::Root().Exists("s");
    for (const std::string_view key : texts.Keys())
        if (key.starts_with("missions_") && key.ends_with("description")) {
            const std::string text = texts.GetValueOrElse(key, "");
            Context::Root().SetItem("s." + std::string(key), text + " " + text.substr(0, text.size() / 3));
        }
    const auto at = [](std::string_view part) { return InterfaceStage::Find("Missions/Mission/" + std::string(part)); };
    const auto tell = [&](const std::string& mission, std::string_view state) {
        Game.Server->ForPlayers([&](server::GatewaySession& session) {
            session.SendLines(fmt::format("s,17,{}.state,{}\n", mission, state));
        });
    };
    // Hides all missions: while the player saves up for this one, another one would be shown.
    for (const server::Mission& mission : Game.Server->GetDefinitions().Missions()) tell(mission.Id, "hide");
    ASSERT_TRUE(Game.RunUntil([&] { return !at("Text"); }));
    for (const server::Mission& mission : Game.Server->GetDefinitions().Missions()) {
        for (const std::string state : {"visible", "complete"}) {
            SCOPED_TRACE(mission.Id + " " + state);
            Context::Root().SetItem("hud.lastSelectedMission", mission.Id);
            tell(mission.Id, state);
            ASSERT_TRUE(Game.RunUntil([&] {
                const SceneObject* card = InterfaceStage::Find("Missions/Mission");
                return card && card->Get<ContextPathComponent>()->Path().ends_with(mission.Id)
                    && (at("Reward") != nullptr) == (state == "complete");
            })) << Game.Log.Lines();
            Game.RunFrames(3);
            EXPECT_EQ(at("Text")->Get<Label>()->ContentScale(), 1) << "the mission's text must not be made smaller";
            EXPECT_FALSE(at("Title")->Get<Label>()->IsCut()) << at("Title")->Get<Label>()->Text();
            const Rect text = at("Text")->Get<InterfaceElement>()->WorldRect(),
                       button = at(state == "complete" ? "Reward" : "Way")->Get<InterfaceElement>()->WorldRect();
            for (const auto* prize : at("Prizes")->GetAllInSubtree<InterfaceElement>())
                EXPECT_FALSE(prize->WorldRect().Overlaps(button) || prize->WorldRect().Overlaps(text))
                    << prize->Object().Name();
        }
        tell(mission.Id, "hide");
    }
}

TEST_F(HudRun, AcceptsTheInvitationCodeOfAFriend) {
    std::string code;
    Game.Server->Change([&](server::ServerOptions&, server::World& world) {
        code = fmt::format("{:X}", world.Add("mockid", "friend")->Id * 4049 + 65536);
    });
    const auto invitedBy = [&] {
        int64_t id = 0;
        Game.Server->Change(
            [&](server::ServerOptions&, server::World& world) { id = world.Players().front()->InvitedBy; });
        return id;
    };
    doors::Accounts::PrimaryLoginType.SetFunction<&SignedIn>();
    UIManager::Inst().QueueDialog(New<NameChangeInitData>());
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("Invite/Validate") != nullptr; })) << Game.Log.Lines();
    const auto isFree = [](std::string_view button) {
        return InterfaceStage::Find(button)->Get<MultiStateButton>()->ButtonEnabled();
    };
    InterfaceStage::Find("NameChangeDialog(Clone)/Name")->Get<InputField>()->Insert("Mira Voss");
    ASSERT_TRUE(Game.RunUntil([&] { return isFree("Answers/Accept"); }))
        << "the player must be able to go on without a code";
    auto* field = InterfaceStage::Find("Invite/Code")->Get<InputField>();
    field->Insert("wrong");
    EXPECT_FALSE(isFree("Answers/Accept")) << "a code must be checked before the player can go on";
    Tap("Invite/Validate");
    EXPECT_TRUE(Game.RunUntil([&] { return isFree("Invite/Validate"); }))
        << "the player must be able to try another code";
    EXPECT_FALSE(isFree("Answers/Accept"));
    field->SetValue("");
    field->Insert(code);
    Tap("Invite/Validate");
    ASSERT_TRUE(Game.RunUntil([&] { return isFree("Answers/Accept"); })) << Game.Log.Lines();
    EXPECT_EQ(invitedBy(), 0);
    Tap("Answers/Accept");
    EXPECT_TRUE(Game.RunUntil([] {
        return Context::Root().GetValueOrElse("instances.base.PlayerInfo.name", "") == "Mira Voss";
    })) << Game.Log.Lines();
    EXPECT_NE(invitedBy(), 0);
}

TEST_F(HudRun, KeepsTheSettingsThatThePlayerChooses) {
    Tap("Avatar");
    Tap("Tabs/Game");
    Tap("GamePage/Music");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("scs interface.music,True"); }))
        << "the server must receive the new setting for music";
    Tap("Tabs/Notices");
    Tap("NoticePage/Combat");
    InterfaceStage::Find("NoticePage/Email")->Get<InputField>()->Insert(" mira@example");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("NoticePage/Invalid") != nullptr; }));
    InterfaceStage::Find("NoticePage/Email")->Get<InputField>()->Insert(".com ");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("NoticePage/Invalid") == nullptr; }));
    Tap("PlayerSettingsDialog(Clone)/BackButton");
    const auto kept = [&] {
        bool isKept = false;
        Game.Server->Change([&](server::ServerOptions&, server::World& world) {
            isKept = world.Players().front()->AccountSettings.find("\"email\":\"mira@example.com\"")
                != std::string::npos;
        });
        return isKept;
    };
    EXPECT_TRUE(Game.RunUntil(kept)) << Game.Log.Lines();
}

TEST_F(HudRun, ClosedMissionPanelStaysClosed) {
    const auto isShown = [](std::string_view part) { return [part] { return InterfaceStage::Find(part) != nullptr; }; };
    ASSERT_TRUE(Game.RunUntil(isShown("Missions/Mission")));
    Tap("Missions/Handle");
    ASSERT_TRUE(Game.RunUntil([] { return !InterfaceStage::Find("Missions/Mission"); }));
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    Game.Wait(1);
    ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }, 60)) << Game.Log.Lines();
    ASSERT_TRUE(Game.RunUntil(isShown("Missions/Handle")));
    EXPECT_FALSE(isShown("Missions/Mission")());
    Game.Wait(1.1);
    Tap("Missions/Handle");
    EXPECT_TRUE(Game.RunUntil(isShown("Missions/Mission")));
}

TEST_F(HudRun, WarnsBeforeARewardIsLost) {
    Game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) {
            auto& ore = player->Base.Find("Ore")->Values;
            ore[0].second = ore[1].second;
            for (auto& [key, value] : player->Base.Find("PlayerInfo")->Values)
                if (key == "name") value = Value("Mira");  // the server would ask for a name
            for (auto& [key, value] : player->Base.Find("Missions")->Values)
                if (key == "MIS_CON_RES_03.state") value = Value("complete");
        }
    });
    Game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines("s,17,MIS_CON_RES_03.state,complete\nv,17,mis,MIS_CON_RES_03\n");
    });
    EXPECT_TRUE(InterfaceStage::Find("FleetTabs(Clone)/Edge"));
    Tap("Missions/Flag");
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "MissionHub"; })) << Game.Log.Lines();
    Tap("MIS_CON_RES_03/Collect");
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "nesmiss.MIS_CON_RES_03"; })) << Game.Log.Lines();
    EXPECT_FALSE(InterfaceStage::Find("FleetTabs(Clone)/Edge")) << "the warning must hide the tabs of the fleets";
    Game.Press("yes");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("c 17 cl,MIS_CON_RES_03,1"); }));
    EXPECT_TRUE(Game.RunUntil([] {
        return Context::Root().GetValueOrElse("instances.base.17.MIS_CON_RES_03.state", "") == "claim";
    })) << Game.Log.Lines();
    Tap("MissionsDialog(Clone)/CloseButton");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("RewardTile(Clone)") != nullptr; }))
        << "the reward must be shown: " << Game.Log.Lines();
    Game.RunFrames(40);
    Look("Rewards");
}

// Checks three things that come by themselves: the question whether the player wants notifications, an event, and the
// warning of a low battery.
TEST_F(HudRun, ShowsNotificationEventAndBatteryReminders) {
    const auto settings = [&] {
        std::string kept;
        Game.Server->Change(
            [&](server::ServerOptions&, server::World& world) { kept = world.Players().front()->AccountSettings; });
        return kept;
    };
    Game.Server->Change([](server::ServerOptions& options, server::World& world) {
        world.Players().front()->AccountSettings = R"({"email":"","settings":{"news":true}})";
        options.JoinLines = fmt::format("cgf,irsec_end_time:{}\n", Clock::UnixMilliseconds() / 1000 + 600);
    });
    PowerSaving::ForceBatteryLevel = 0.01f;
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    ASSERT_TRUE(Game.RunUntil(
        [] { return UIManager::Inst().DialogPackageWithTagExists("GenericPopup_MOBILE_NOTIF_OPTIN"); }, 60))
        << Game.Log.Lines();
    EXPECT_EQ(GfxQualitySettings::Inst().CurrentBatteryMode, GfxQuality::BatteryMode::MaximizeBatteryLife);
    PowerSaving::ForceBatteryLevel = -1;
    ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    Game.Wait(1);
    Look("Question");
    Game.TapText("Yes");
    ASSERT_TRUE(Game.RunUntil([&] { return settings().find(R"("mobilenotif":true)") != std::string::npos; }))
        << settings();
    EXPECT_NE(settings().find(R"("mobilenotif_optin_prompted":true)"), std::string::npos);
    EXPECT_NE(settings().find(R"("news":true)"), std::string::npos)
        << "settings that this client doesn't know must be kept";
    for (const char* text : {"Enemy patrol of IR-SEC", "Battery saving is on"})
        EXPECT_TRUE(Game.RunUntil([&] { return GameRun::Texts().find(text) != std::string::npos; }, 5))
            << text << GameRun::Texts();
    Look("Reminders");

    doors::Views::RequestMetaView(101, nullptr);  // the battery is charged again when the map is open
    EXPECT_TRUE(Game.RunUntil([] { return GameRun::Texts().find("Battery saving is off") != std::string::npos; }))
        << GameRun::Texts();
    EXPECT_EQ(GameRun::Texts().find("Battery saving is on"), std::string::npos) << GameRun::Texts();
    GfxQualitySettings::Inst().UpdateBatteryMode(GfxQuality::BatteryMode::MaximizePerformance);
}

TEST_F(HudRun, ShowsTheBeginnersBonus) {
    ASSERT_TRUE(Game.RunUntil([&] { return GameRun::Texts().find("Beginner's bonus") != std::string::npos; }, 5))
        << GameRun::Texts();
    Game.TapText("Beginner's bonus");
    ASSERT_TRUE(Game.RunUntil([&] { return GameRun::Texts().find("Hull research time") != std::string::npos; }, 5))
        << GameRun::Texts();
    Game.TapText("Open the lab");
    EXPECT_TRUE(Game.RunUntil([&] { return GameRun::Texts().find("Better slug guns") != std::string::npos; }, 5))
        << GameRun::Texts();
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("s,22,enabled,0\n"); });
    EXPECT_TRUE(Game.RunUntil([&] { return GameRun::Texts().find("Beginner's bonus") == std::string::npos; }, 5))
        << "the bonus must disappear once it has ended";
}

TEST_F(HudRun, WarnsBeforeALongSessionIsEnded) {
    Game.Server->Change([](server::ServerOptions& options, server::World&) { options.PlayMinutes = 10; });
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    const auto isTold = [&](std::string_view text) {
        return Game.RunUntil([=] { return GameRun::Texts().find(text) != std::string::npos; }, 60);
    };
    EXPECT_TRUE(isTold("This session ends in")) << GameRun::Texts();
    Look("Warning");
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,-1,aadc\n"); });
    EXPECT_TRUE(isTold("Signed out")) << GameRun::Texts();
}

TEST_F(HudRun, CountsUnreadNews) {
    const auto isUnread = [](int count) {
        return [count] {
            return Context::Root().GetValueOrElse("instances.base.CommunityNewsSettings.unread", -1) == count;
        };
    };
    EXPECT_TRUE(Game.RunUntil(isUnread(4))) << Game.Log.Lines();
    // The server opens the page with the news, as it does after a tap on the button.
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("onf\n"); });
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("> GET /page/community"); }));
    EXPECT_TRUE(Game.RunUntil(isUnread(0))) << Game.Log.Lines();
}

TEST_F(HudRun, HidesTheNewsButtonIfTheServerHasNoNews) {
    PlayedSteps player(Game);
    const auto isThere = [] { return InterfaceStage::Find("News/Feed") != nullptr; };
    player.Play("close; tell cnfd; wait 1");
    EXPECT_TRUE(isThere()) << "the button must stay, since the game has a news page of its own";
    Config::Inst().COMMUNITY_URL.clear();
    EXPECT_TRUE(Game.RunUntil([=] { return !isThere(); }, 2));
    player.Play("tell cnfs,https://news.test/page,; wait 1");
    EXPECT_TRUE(isThere());
}

// The player can tag places on maps. The handle of that list mustn't cover the mission's button "Go".
TEST_F(HudRun, BookmarkHandleDoesNotCoverTheMissionsButton) {
    PlayedSteps(Game).Play("close; go 101; wait 2; object Scout; wait 1; tap Tag; wait 2; tap Missions/Handle; wait 2");
    ASSERT_TRUE(InterfaceStage::Find("Way/Go") && InterfaceStage::Find("KeptHandle"));
    const auto at = [](const char* part) { return GameRun::PixelOf(*InterfaceStage::Find(part)); };
    Game.Tap(mix(at("Way/Go"), at("Places/Bookmarks"), 0.35f));
    EXPECT_TRUE(Game.RunUntil(IsBuildDialogOpen)) << Game.Log.Lines();
}

TEST_F(HudRun, RewardTakenFromTheListIsNoLongerCounted) {
    const auto waiting = [] { return Context::Root().GetValueOrElse("hud.missionstocollect", -1); };
    PlayedSteps steps(Game);
    steps.Play("mission MIS_NAV_TEC_13; close; wait 1; tap Avatar; wait 1; tap Missions; wait 1");
    EXPECT_EQ(waiting(), 1);
    steps.Play("tap Collect; wait 1; try Buttons/yes; wait 1");
    EXPECT_EQ(waiting(), 0) << "the reward must not be counted any more";
}

// The server only sends how long a base is protected, and nothing when the protection ends.
TEST_F(HudRun, HidesTheProtectionOnceItEnds) {
    PlayedSteps steps(Game);
    const auto isShown = [] {
        const SceneObject* shield = InterfaceStage::Find("Base/Protected");
        return shield && shield->IsActiveInHierarchy();
    };
    steps.Play("close; tell i,3,protection,4; wait 1");
    EXPECT_TRUE(isShown());
    steps.Play("wait 5");
    EXPECT_FALSE(isShown());
}

// The notice "more coins" mustn't lie under the map's name, since a tap there opens the star chart.
TEST_F(HudRun, SectorNoticeDoesNotOverlapTheNameOfTheMap) {
    PlayedSteps steps(Game);
    steps.Play("mission MIS_NAV_TEC_13; open 1200 5; wait 2; close; go 1200; reads The gate closes in");
    for (const char* size : {"1024 768", "1600 900", "1280 800"}) {
        steps.Play("size " + std::string(size) + "; wait 1");
        const auto rect = [](std::string_view part) {
            const SceneObject* found = InterfaceStage::Find(part);
            const auto* element = found ? found->GetInSubtree<InterfaceElement>() : nullptr;
            return element ? element->WorldRect() : Rect();
        };
        const Rect plate = rect("BaseEncounterHUD(Clone)");
        EXPECT_GT(plate.width, 0) << size;
        for (const char* other :
            {"MissionsShown/Mission", "MissionsShown/Slide/Handle", "NotificationPanel(Clone)/Rows"}) {
            EXPECT_GT(rect(other).width, 0) << size << other;
            EXPECT_FALSE(plate.Overlaps(rect(other))) << size << ": the notice must not overlap " << other;
        }
    }
}

TEST_F(HudRun, LargeAmountsOfResourcesFit) {
    std::string steps = "close; go 101";
    for (const char* resource : {"Ore", "Rads", "Zyn", "Void", "Coins"})
        steps += fmt::format("; set {} 999999", resource);
    PlayedSteps(Game).Play(steps + "; wait 1");
    const auto place = [](const char* part) {
        return InterfaceStage::Find(part)->Get<InterfaceElement>()->WorldRect();
    };
    EXPECT_LE(place("MoreCoins").Max().x, place("MapPlace").x);
}

TEST_F(HudRun, AnnouncesMaintenance) {
    Game.Server->Change([](server::ServerOptions& options, server::World&) {
        options.MaintenanceAt = Clock::UnixMilliseconds() + 600'000;
    });
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    const auto isTold = [&](std::string_view text) {
        return Game.RunUntil([=] { return GameRun::Texts().find(text) != std::string::npos; }, 60);
    };
    ASSERT_TRUE(isTold("The servers will close soon")) << Game.Log.Lines();
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("c 26 r,announce"); }));
    Look("Maintenance");
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    ASSERT_TRUE(isTold("Begins in")) << GameRun::Texts();
    Game.RunFrames(60);
    Look("MaintenanceNotice");
    Game.Wait(1);  // a notice that has just appeared can't be tapped yet
    Game.TapText("Maintenance soon");
    EXPECT_TRUE(isTold("The servers will close soon")) << "a tap on the notice must show the announcement again";
}

TEST(Hud, ShipUnderConstructionShowsItsSkin) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "mission MIS_NAV_TEC_13; close; tap Ships; wait 1; tap SkinPlace/Skins; wait 1; tap Use paint;"
        "wait 1; tap Start and speed up; wait 2");
    const Context& ship = *Context::Root().Exists("instances.base.32.constructing");
    const std::string painted = ship.GetValueOrElse("picture", "");
    ASSERT_NE(painted, ship.GetValueOrElse("type.iconSprite", ""));
    EXPECT_EQ(InterfaceStage::Find("Product/Drawn")->Get<Sprite>()->Name(), painted)
        << "the dialog must show the ship with its skin";
    player.Play("close; wait 1");
    EXPECT_EQ(Context::Root().GetValueOrElse("hud.currentWork.iconSprite", ""), painted);
}

// Each lab that has nothing to do must have a marker, as soon as the player has researched something there.
TEST(Hud, MarksEachIdleLab) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("mission MIS_NAV_TEC_13; close; wait 1");
    const auto marks = doors::RootView::QueueAgent()->Marks();
    for (const char* queue : {"research_NAL", "research_TAL", "research_WEL"})
        EXPECT_TRUE(std::ranges::any_of(marks, [&](const auto& mark) { return mark.Queue == queue; })) << queue;
}

// If the current mission needs a building, the building's marker must show that, even if other work could begin there,
// too.
TEST(Hud, MarksBuildingsThatTheMissionNeeds) {
    GameRun game;
    PlayedSteps player(game);
    static constexpr struct {
        const char *Steps, *Wanted, *Lab, *Marks;  // `Lab` is the kind of building to look at; empty for the bridge
    } ROWS[] = {{"mission MIS_CON_UPG_10; close; set-all RES_SHI_REB_HUL_SPE_01_01 1", "", "", "upgrade "},
        {"", "OreMineF", "", "upgrade "},  // an upgrade of the mine isn't something to build
        {"", "StorageA", "", "build "},
        {"tell i,MOD_REB_DEF_01,max,0", "MOD_REB_DEF_01", "", "upgrade "},  // one more of these needs a larger bridge
        {"mission MIS_NAV_TEC_13", "RES_HUL_REB_CRU_MET_01", "NAL", "research_NAL "}};
    for (const auto& row : ROWS) {
        if (*row.Steps) player.Play(std::string(row.Steps) + "; close; wait 1");
        const Ref<BaseQueueAgent> agent = doors::RootView::QueueAgent();
        const ModuleController* building = *row.Lab ? agent->GetLabControllerWithTechType(row.Lab)
                                                    : agent->GetFirstModuleWithTag("Outpost");
        ASSERT_TRUE(building);
        Context::Root().SetItem("hud.missionTarget", row.Wanted);
        agent->OnCTAUpdate.Raise();
        game.RunFrames(3);
        std::string marks;
        for (const auto* marker : InterfaceRoot::All().front()->Object().GetAllInSubtree<ModuleMarker>())
            for (const char* kind : {"upgrade", "build", "research_NAL"})
                if (marker->IsFor(*building, kind)) (marks += kind) += " ";
        EXPECT_EQ(marks, row.Marks) << row.Wanted;
    }
}

}  // namespace qd
