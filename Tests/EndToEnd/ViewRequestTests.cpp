// Tests quick changes between views in the whole game.
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Worker/Worker.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/EnumNames.h"
#include "Platform/Base/Random.h"
#include "Platform/Device/Phone.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {

// Asks for other views before, during and after each step of a change. The last one must be shown in the end.
TEST(ViewRequests, LastRequestWins) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    constexpr int BASE = -1, MAPS[] = {BASE, 101, 100, 700}, ROUNDS = 30;
    Random random(64);
    const auto isAtRest = [] { return !doors::Views::ChangeViewPending() && !doors::Hud::IsLoadingScreenActive(); };
    for (int round = 0; round < ROUNDS; ++round) {
        std::string wishes;
        int wish = BASE;
        for (int count = random.Range(1, 5); count > 0; --count) {
            wish = MAPS[random.Range(0, 4)];
            wishes += ToText(wish) + " ";
            const ViewType before = doors::RootView::CurrentViewType();
            wish == BASE ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(wish, nullptr);
            if (random.Range(0, 2)) game.RunUntil([&] { return doors::RootView::CurrentViewType() != before; }, 0.1);
            game.RunFrames(random.Range(0, 4));
        }
        ASSERT_TRUE(game.RunUntil(isAtRest)) << wishes << game.Log.Lines();
        EXPECT_EQ(doors::Views::CurrentMapId(), wish) << wishes;
        EXPECT_EQ(doors::RootView::IsInBase(), wish == BASE) << wishes;
        EXPECT_TRUE(CommonView::Current() && CommonView::Current()->IsLoaded()) << wishes;
        for (const int map : {101, 100, 700})  // the view of a planet also needs the map of its sector
            EXPECT_EQ(doors::Maps::Find(map) != nullptr, map == wish || (wish == 101 && map == 100))
                << map << " after " << wishes;
    }
}

// Changing between views for an hour mustn't use more and more memory.
TEST(ViewChanges, KeepFewUnusedPicturesInMemory) {
    GameRun game;
    PlayedSteps(game).Play("go 101; go 100; go -1; go 101; go 100; go -1");
    size_t bytes = 0;
    for (const AssetKind* kind : {&TEXTURE_KIND, &SURFACE_KIND, &CUBE_MAP_KIND})
        for (const LoadedAsset& picture : Assets::ListLoaded(*kind)) bytes += picture.Bytes;
    EXPECT_LE(bytes >> 20, 128u);
}

// A sector without an open gate has no server. The game mustn't wait for it.
TEST(ViewRequests, ClosedSectorIsRefusedAtOnce) {
    GameRun game;
    PlayedSteps(game).Play("bridge 5; map 1200; reads The way to this sector is closed now");
    EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
    EXPECT_TRUE(doors::RootView::IsInBase());
}

// A link or a notice can lead to a sector that doesn't exist any more.
TEST(ViewRequests, MissingSectorIsRefusedAtOnce) {
    GameRun game;
    PlayedSteps(game).Play("bridge 5; map 800; reads The way to this sector is closed now");
    EXPECT_TRUE(doors::RootView::IsInBase());
}

// A sector's gate can close while a fleet is inside. The player must still be able to open the map and give orders.
TEST(ViewRequests, OwnFleetBehindAClosedGateCanBeSeen) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "bridge 3; close; fast-fleets; go 1000; wait 1; press 560 420; wait 1; tap Move; reads In space; go -1");
    player.Play("tell esd,dym,1000,0,0,0,1,600,0.5; wait 1; go 1000; lacks The way to this sector is closed now");
    EXPECT_EQ(doors::Views::CurrentMapId(), 1000);
}

// The connection breaks during a change of views. The player must read that and return to the base.
TEST(ViewRequests, LostConnectionLeadsBackToTheBase) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    for (const int frames : {0, 2, 4}) {
        const ViewType before = doors::RootView::CurrentViewType();
        doors::Views::RequestMetaView(101, nullptr);
        if (frames > 0) game.RunUntil([&] { return doors::RootView::CurrentViewType() != before; });
        game.RunFrames(frames);
        game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
        ASSERT_TRUE(game.RunUntil([&] { return game.Look() == "dc"; })) << frames << game.Log.Lines();
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive()) << frames;
        game.Press("ok");
        ASSERT_TRUE(game.RunUntil([&] {
            return game.Look() == "live" && doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive();
        })) << frames
            << game.Log.Lines();
    }
}

struct Arrival : Worker {
    WorkResult DoWork() override { return HasCome = true, WorkResult::Completed; }

    bool HasCome = false;
};

// The base's server answers late, as it always does for some players. The way home must still work.
TEST(ViewRequests, BaseThatAnswersLateStillOpens) {
    GameRun game;
    PlayedSteps player(game);
    player.Play(
        "go 100; latency 14; map -1; wait 11; reads No answer from your base; wait 5;"
        "lacks No answer from your base; latency 0; wait 1");
    EXPECT_TRUE(doors::RootView::IsInBase());
    player.Play("go 100; latency 14; map -1; wait 11; tap Cancel; wait 6");
    EXPECT_EQ(doors::Views::CurrentMapId(), 100) << "the map must stay open after the request is cancelled";
}

TEST(ViewRequests, BaseThatDoesNotAnswerIsReported) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto isShown = [&](int map) {
        return doors::Views::CurrentMapId() == map && !doors::Views::ChangeViewPending()
            && !doors::Hud::IsLoadingScreenActive();
    };
    doors::Views::RequestMetaView(100, nullptr);
    ASSERT_TRUE(game.RunUntil([&] { return isShown(100); }));
    const auto answer = [&](std::string_view unanswered) {
        game.Server->Change([&](server::ServerOptions& options, server::World&) { options.Unanswered = unanswered; });
    };
    answer("vb");
    const auto arrival = New<Arrival>();
    doors::Views::RequestBaseView(arrival);
    EXPECT_TRUE(doors::Hud::IsLoadingScreenActive()) << "the loading screen must appear at once";
    {
        Clock::Manual clock;
        ASSERT_TRUE(game.RunUntil([&] { return clock.Advance(0.5), game.Look() == "BaseSilent"; }))
            << game.Look() << game.Log.Lines();
    }
    EXPECT_TRUE(isShown(100));
    answer("");
    game.Press("retry");
    EXPECT_TRUE(game.RunUntil([&] { return isShown(-1); })) << game.Log.Lines();
    EXPECT_TRUE(arrival->HasCome) << "the work that waits for the base must be done after the retry";
}

// A change of views closes all dialogs, so a link must wait until the new view is there.
TEST(ViewRequests, LinkOpensAfterTheViewHasChanged) {
    GameRun game([](server::ServerOptions& options, server::World&) { options.Latency = 0.3; });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::Views::RequestMetaView(101, nullptr);
    Phone::Post("HandleDeepLink", "launch=alliances");
    ASSERT_TRUE(
        game.RunUntil([] { return doors::Views::CurrentMapId() == 101 && !doors::Views::ChangeViewPending(); }));
    game.Wait(2);
    EXPECT_NE(GameRun::Texts().find("Open to all"), std::string::npos) << GameRun::Texts();
}

}  // namespace qd
