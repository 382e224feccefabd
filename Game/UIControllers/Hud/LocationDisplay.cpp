#include "Game/UIControllers/Hud/LocationDisplay.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(LocationDisplay)

void LocationDisplay::OnCreated() {
    for (const char* key : {"hud.mapName", "hud.mapPlace"}) Context::Root().SetItem(key, "");
    doors::Views::OnViewTypeChanged.Add<&LocationDisplay::ResponseOnView>(this);
    ShowFor(doors::RootView::CurrentViewType());
}

void LocationDisplay::ShowFor(ViewType view) {
    Context::Root().SetItem("hud.isOnMap", view == ViewType::Planet || view == ViewType::Sector ? 1 : 0);
    Context::Root().SetItem("hud.isInBase", view == ViewType::Base ? 1 : 0);
}

void LocationDisplay::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) ShowPlace();
}

void LocationDisplay::ShowPlace() {
    const IShownMap* shown = doors::Maps::Shown();
    const ISceneView* view = ISceneView::Current();
    if (!shown || !view || !view->GetScrollCamera()) return;
    const MetaController& map = shown->ShownController();
    const Vector2 place = map.Geometry().ToUserCoord(map.Geometry().Wrapped(view->GetScrollCamera()->CurrentGamePos()));
    Context::Root().SetPlainText("hud.mapName", MapNames::Of(map.MapId()));
    Context::Root().SetPlainText(
        "hud.mapPlace", ToText(static_cast<int>(place.x)) + ", " + ToText(static_cast<int>(place.y)));
}

}  // namespace qd
