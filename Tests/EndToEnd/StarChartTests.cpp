// Tests the way from the star chart to another sector, and back to a bookmarked place.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetTravel.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/DeepSpace/DeepSpaceNode.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableTexts.h"
#include <gtest/gtest.h>

namespace qd {

// The lines between sectors mustn't cross their names.
static void ExpectNoNameIsStruckOut() {
    SceneObject& all = InterfaceRoot::All().front()->Object();
    const auto links = all.GetAllInSubtree<DeepSpaceLink>();
    EXPECT_GT(links.size(), 3U);
    for (Label* label : all.GetAllInSubtree<Label>()) {
        if (!label->Object().GetInAncestors<DeepSpaceNode>()) continue;
        const Rect name = PlaceOfText(*label);
        for (const DeepSpaceLink* link : links)
            for (int i = 0; i <= 100; ++i) {
                const float half = static_cast<float>(link->m_Line->Width()) / 2;
                const Vector2 place(
                    link->Object().ToWorld({std::lerp(-half, half, static_cast<float>(i) / 100), 0, 0}));
                EXPECT_FALSE(name.Contains(place)) << label->ProcessedText() << " at " << i << " %";
            }
    }
}

TEST(StarChartRun, SendsAFleetAndOpensABookmark) {
    GameRun game([](server::ServerOptions& options, server::World&) { options.AreFlightsInstant = true; });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Screen::SetSize(1280, 800);
    const auto shown = [](std::string_view text) { return Context::Root().Process(text); };
    ASSERT_TRUE(game.RunUntil(
        [] { return !doors::Hud::IsLoadingScreenActive() && doors::Maps::EventSectors()->HasSector(700); }));
    const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);

    ISceneView::Current()->OnEmptySpaceAction(ACTION_TYPE::OpenDeepSpaceUI);  // opens the star chart, as its key does
    ASSERT_TRUE(game.RunUntil([&] { return shown("[dialog.deepSpacePanel.detailedMode]") == "0"; }));
    OpenDialog<StarChartInitData>(700);
    ASSERT_TRUE(game.RunUntil([&] {
        return shown("[dialog.deepSpacePanel.detailedMode] [dialog.deepSpacePanel.detailedMapId]") == "1 700";
    })) << game.Log.Lines();
    game.Picture("chart");
    OpenDialog<StarChartInitData>(100);
    game.RunFrames(5);
    EXPECT_EQ(shown("[dialog.deepSpacePanel.detailedMode]"), "1")
        << "the panel must stay open when another sector is chosen";
    game.Wait(1);
    game.TapText("Whole chart");
    ASSERT_TRUE(game.RunUntil([&] { return shown("[dialog.deepSpacePanel.detailedMode]") == "0"; }));
    game.Wait(1);
    ExpectNoNameIsStruckOut();
    game.TapText("Orrin");
    ASSERT_TRUE(game.RunUntil([&] { return shown("[dialog.deepSpacePanel.detailedMapId]") == "700"; }));
    game.Wait(1);
    // the panel must show what is known about the sector
    EXPECT_GT(InterfaceStage::Find("Facts")->Get<Widget>()->Height(), 100);
    game.TapText("Send Vanguard here");
    ASSERT_TRUE(game.RunUntil([&] { return fleet->MapID() == 700; })) << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([&] { return shown("[dialog.deepSpacePanel.here]").starts_with("Vanguard"); }))
        << shown("[dialog.deepSpacePanel.here]");
    game.TapText("View");
    ASSERT_TRUE(game.RunUntil([] {
        return doors::Views::CurrentMapId() == 700 && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();

    MapBookmarks::AddPlace({1000, 2000});
    ASSERT_TRUE(game.RunUntil([] { return MapBookmarks::Exists("700,100,300"); })) << game.Log.Lines();
    doors::Views::RequestBaseView(nullptr);
    ASSERT_TRUE(game.RunUntil([] { return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive(); }));
    OpenDialog<BookmarksInitData>();
    game.TapText("Orrin 100, 300");
    const auto isThere = [] {
        const ISceneView* view = doors::Views::CurrentMapId() == 700 ? ISceneView::Current() : nullptr;
        return view && length(view->GetScrollCamera()->CurrentGamePos() - Vector2(1000, 2000)) < 20;
    };
    EXPECT_TRUE(game.RunUntil(isThere)) << game.Log.Lines();
}

TEST(StarChartRun, BookmarkKeepsItsChosenColour) {
    GameRun game;
    PlayedSteps(game).Play(
        "fast-fleets; bridge 2; close; go 101; wait 1; object Ore field; wait 1; tap Bookmark; wait 1; tap Bookmarks; wait 1;"
        "tap Edit; wait 1; tap Red; key 27; wait 1; reload");
    const BookmarkController* kept = doors::RootView::Base()->FindFirstObj<BookmarkController>();
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->Node().GetValueOrElse("flag", 0), 4) << "it needs no \"Save\"";
}

// The sector Orrin lies behind a disabled button. A tap on the button mustn't choose the sector.
TEST(StarChartRun, DisabledButtonsBlockTapsOnTheSectorBehind) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 2; go 100; tap Chart; wait 1; tap Mirror; wait 1; tap Send Vanguard here; "
        "still Enemies here look like your own ships");
}

TEST(StarChartRun, ListsTheEnemiesOfASector) {
    for (const char* found : {"bridge 3; close; go 100; tap Chart; wait 1; tap Orrin; wait 1; tap Targets;"
                              "reads There are no enemies in that sector",
             "bridge 4; close; go 100; tap Chart; wait 1; tap Orrin; wait 1; tap Targets; wait 1;"
             "choose SectorTargets/EventTarget/Find: (Gate watch Level # +#); reads Attack; lacks No trace"}) {
        GameRun game;
        PlayedSteps(game).Play(found);
    }
}

// Only sectors to which the flagship may jump are marked. Mirror and some others need a larger bridge.
TEST(StarChartRun, MarksOnlySectorsThatTheFlagshipCanReach) {
    GameRun game;
    PlayedSteps(game).Play(
        "fast-fleets; bridge 2; close; launch 60; go 100; wait 1; tell i,JUMPS,abilities.jumpBoost.hasAbility,1;"
        "tell i,JUMPS,jumpBoost_sectorJump,5; wait 1; tell-map flg,101:100100060,HullA,JUMPS; wait 1; tap Chart; wait 1");
    std::vector<int> marked;
    for (const DeepSpaceNode* sector : InterfaceRoot::All().front()->Object().GetAllInSubtree<DeepSpaceNode>())
        if (sector->m_Dashes->Object().IsActive()) marked.push_back(sector->Id());
    EXPECT_EQ(marked, std::vector{6}) << "only the sector Orrin must be marked";
}

// A fleet must be visible even in the sector Mirror, which lies at the edge, below the title.
TEST(StarChartRun, FleetsAreVisibleAtTheEdgeOfTheChart) {
    GameRun game;
    PlayedSteps(game).Play(
        "bridge 5; event-day 3; close; fast-fleets; go 100; tap Chart; wait 1; tap Mirror; wait 1; tap Send; wait 3;"
        "reads Your fleet is here; tap Whole chart; wait 1");
    const Rect title = PlaceOfText(*InterfaceStage::Find("Subtitle")->Get<Label>());
    int seen = 0;
    for (const DeepSpaceNode* sector : InterfaceRoot::All().front()->Object().GetAllInSubtree<DeepSpaceNode>())
        for (const Ref<SceneObject>& fleet : sector->m_Fleets->Object().Children()) {
            EXPECT_FALSE(fleet->Get<InterfaceElement>()->WorldRect().Overlaps(title)) << "sector " << sector->Id();
            ++seen;
        }
    EXPECT_EQ(seen, 1);
}

TEST(StarChartRun, FitsASmallerWindow) {
    GameRun game;
    PlayedSteps(game).Play("go 100; tap Chart; wait 1; size 1024 768; wait 1");
    const SceneObject& all = InterfaceRoot::All().front()->Object();
    const auto sectors = all.GetAllInSubtree<DeepSpaceNode>();
    EXPECT_EQ(sectors.size(), 6U);
    for (const DeepSpaceNode* sector : sectors)
        EXPECT_LT(std::abs(all.ToLocal(sector->Object().Position()).x), 450) << sector->Id();
}

}  // namespace qd
