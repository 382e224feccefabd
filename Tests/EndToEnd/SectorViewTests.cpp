// Tests the map of the sector in which the player's base is.
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Maps/MapLooks.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(SectorViewRun, ObjectsAreShownAndCanBeChosen) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Screen::SetSize(1280, 800);
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive() && doors::Maps::HomeSector() > 0; }));
    const auto isShown = [] {
        return SectorView::Current() && SectorView::Current()->IsLoaded() && !doors::Hud::IsLoadingScreenActive();
    };
    doors::Views::RequestMetaView(doors::Maps::HomeSector(), nullptr);
    ASSERT_TRUE(game.RunUntil(isShown)) << game.Log.Lines();
    game.RunFrames(60);

    SectorView& view = *SectorView::Current();
    EXPECT_EQ(doors::Maps::Shown(), &view);
    size_t fleets = 0;
    for (const auto& object : view.ShownController().FindAllObjectsOf<MetaObjectController>()) {
        if (MapLookOf(*object).Record.empty()) continue;
        const ControlledEntity* entity = view.GetEntityFromController(*object);
        ASSERT_TRUE(entity && entity->HasDisplay())
            << object->Id() << " " << object->Node().GetValueOrElse("type.type", "");
        // fleets make room for each other and fly round planets, so they can be farther away
        const float aside = object->IsWarship() ? 500 : 10;
        EXPECT_LT(distance(entity->Pos(), object->Pos()), aside) << object->Id();
        fleets += object->IsWarship();
    }
    EXPECT_GT(fleets, 5U);

    for (const float zoom : {0.f, 1.f}) {  // a tap must find the planet where it is visible
        const auto* home = view.ShownController().FindObj<SectorPlanetController>(
            [](const SectorPlanetController& planet) { return planet.IsPlayerPlanet(); });
        ASSERT_TRUE(home);
        const ControlledEntity* entity = view.GetEntityFromController(*home);
        view.GetScrollCamera()->StopLerp();  // the camera may still be moving
        view.GetScrollCamera()->SetZoom(zoom);
        view.GetScrollCamera()->JumpTo(home->Pos());
        game.RunFrames(10);
        game.Tap(view.OnScreen(*entity)->Center());
        EXPECT_TRUE(game.RunUntil([&] { return doors::Hud::IsCurrentContextTarget(*home) && entity->IsSelected(); }, 3))
            << zoom;
        game.Picture(fmt::format("sector-{}", zoom));
        doors::Hud::SelectObject(nullptr);
    }

    for (int i = 0; i < 3; ++i) {  // several times, since both maps are already loaded then
        const double start = Clock::Seconds();
        doors::Views::RequestBaseView(nullptr);
        ASSERT_TRUE(game.RunUntil([] { return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive(); }));
        EXPECT_EQ(doors::Maps::Shown(), nullptr);
        const double atHome = Clock::Seconds();
        doors::Views::RequestMetaView(doors::Maps::HomeSector(), nullptr);
        ASSERT_TRUE(game.RunUntil(isShown));
        RecordProperty(fmt::format("seconds-{}", i),
            fmt::format("home {:.2f}, sector {:.2f}", atHome - start, Clock::Seconds() - atHome));
    }
}

}  // namespace qd
