// The menu on maps, for each thing that the player can tap there, and what a first look shows.
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Engine/UIManagement/DisplayPart.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

Rect InUnits(const Rect& pixels) {
    return Rect::Between(Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixels.Min(), 0})),
        Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixels.Max(), 0})));
}

bool IsOnDisplay(const Rect& area) {
    return std::ranges::any_of(DisplayPart::AllSeen(), [&](const Rect& part) { return part.Overlaps(area); });
}

}  // namespace

TEST(MapMenuRun, StandsBesideWhatItIsAbout) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive() && doors::Maps::HomeSector() > 0; }));
    auto* menu = InterfaceRoot::All().front()->Object().GetBelow<ContextMenuController>(Inactive::INCLUDE);
    ASSERT_TRUE(menu);
    for (const auto& [width, height] : {std::pair(1024, 768), std::pair(1280, 1024), std::pair(1600, 900)}) {
        Screen::SetSize(width, height);
        game.RunFrames(2);
        for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
            const std::string where = fmt::format("map {} at {} x {}", map, width, height);
            doors::Views::RequestMetaView(map, nullptr);
            ASSERT_TRUE(game.RunUntil([&] {
                return doors::Views::CurrentMapId() == map && MetaView::Current() && MetaView::Current()->IsReady()
                    && !doors::Hud::IsLoadingScreenActive();
            })) << where;
            game.RunUntil([] { return false; }, 1);  // the camera comes to rest
            const MetaView& view = *MetaView::Current();
            const Vector2 screen = InterfaceRoot::All().front()->Size();
            const Rect window{-screen.x / 2, -screen.y / 2, screen.x, screen.y};
            std::vector<MetaObjectController*> things;
            view.ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
                const Rect area = InUnits(*view.OnScreen(shown));
                const bool isInSight = window.Contains(area.Min()) && window.Contains(area.Max()) && !IsOnDisplay(area);
                if (isInSight) things.push_back(shown.Shown());
                const std::string tag = shown.Shown()->Node().GetValueOrElse("type.tag", "");
                EXPECT_TRUE(isInSight || tag != "Planet") << where << ": a first look shows all worlds";
            });
            EXPECT_GT(things.size(), 2U) << where;
            for (MetaObjectController* thing : things) {
                const std::string what = where + ", " + thing->Id();
                doors::Hud::Choose(thing);
                game.RunFrames(3);
                game.RunUntil([] { return false; }, 0.2);  // it glides to its place
                const ControlledEntity* shown = view.GetEntityFromController(*thing);
                ASSERT_TRUE(shown) << what;
                const auto isBeside = [&] {  // once the map has made room
                    const Vector2 middle = InUnits(*view.OnScreen(*shown)).Center();
                    return std::ranges::none_of(menu->Areas(), [&](const Rect& part) { return part.Contains(middle); });
                };
                EXPECT_TRUE(game.RunUntil(isBeside, 1)) << what << " is hidden by its menu";
                const std::vector<Rect> parts = menu->Areas();
                ASSERT_EQ(parts.size(), 2U) << what;
                for (const Rect& part : parts)
                    EXPECT_TRUE(window.Contains(part.Min()) && window.Contains(part.Max()))
                        << what << ": " << part.x << " " << part.y << ", " << part.width << " wide";
                doors::Hud::Choose(nullptr);
                game.RunFrames(1);
            }
        }
    }
}

}  // namespace qd
