// Panels that the player can open on maps. They show:
// - the kind of fleet that the player has bookmarked
// - the kind of fleet that the player must find for an event
// - the sector that the player tracks
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class BookmarksFlyoutButton : public HudFlyoutButton {
    DESCRIBED(BookmarksFlyoutButton, HudFlyoutButton)
    DESCRIBED_END
protected:
    void Go() override {
        const Context* target = Context::Root().Exists(BookmarkTagController::BOOKMARK_HUD_PATH);
        const std::string type = target ? target->GetValueOrElse("template", "") : "";
        if (!type.empty())
            doors::Maps::LocateFleet(FleetQuery::OfType(type, target->GetValueOrElse("fleetTags", "")), 0);
    }
};
DESCRIBE(BookmarksFlyoutButton)

class HuntedFlyoutButton : public HudFlyoutButton {
    DESCRIBED(HuntedFlyoutButton, HudFlyoutButton)
    DESCRIBED_END
protected:
    void Go() override {
        const Context* sought = Context::Root().Exists("hud.sought");
        const std::string type = sought ? sought->GetValueOrElse("template", "") : "";
        if (!type.empty())
            doors::Maps::LocateFleet(
                FleetQuery::OfActivity(type, sought->GetValueOrElse("level", 0)), sought->GetValueOrElse("sector", 0));
    }
};
DESCRIBE(HuntedFlyoutButton)

class SectorActivityHUDButton : public HudFlyoutButton {
    DESCRIBED(SectorActivityHUDButton, HudFlyoutButton)
    DESCRIBED_END
protected:
    // Opens the tracked sector. If its map is already open, scrolls to the gate that leads back. If the player can't
    // enter the sector, opens the star chart, which shows the reason.
    void Go() override {
        constexpr float SCROLL_TIME = 0.5f;
        int mapId = 0;
        const Ref<NonResidentialSectorController> events = doors::Maps::EventSectors();
        if (!events || !FromText(events->CurrentContext()->Process("[trackedSector.mapId]"), mapId) || mapId < 1)
            return;
        const IShownMap* shown = doors::Maps::Shown();
        if (shown && doors::Views::CurrentMapId() == mapId)
            return ISceneView::Current()->GetScrollCamera()->LerpTo(shown->HomePos(), SCROLL_TIME);
        if (doors::Maps::IsValidMetaMapId(mapId) && !events->IsSectorIDLocked(mapId))
            doors::Views::RequestMetaView(mapId, nullptr);
        else OpenDialog<StarChartInitData>(mapId);
    }
};
DESCRIBE(SectorActivityHUDButton)

}  // namespace qd
