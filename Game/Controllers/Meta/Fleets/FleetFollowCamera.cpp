#include "Game/Controllers/Meta/Fleets/FleetFollowCamera.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

FleetFollowCamera::FleetFollowCamera(FleetManager& fleets) : mFleets(fleets) {
    UIManager::StopFollowingFleet.Set<&FleetFollowCamera::Stop>(this);
    ScrollCamera::StopFollowingFleet.Set<&FleetFollowCamera::Stop>(this);
    doors::Views::OnReady.Add<&FleetFollowCamera::ResponseOnViewSwitch>(this);
}

static IShownMap* ShownMapOf(const MetaFleetController& there) {
    IShownMap* shown = doors::Maps::Shown();
    return shown && shown->ShownController().MapId() == there.MapId() ? shown : nullptr;
}

void FleetFollowCamera::Follow(ProxyFleet* fleet) {
    const Ref<ProxyFleet> old = Followed();
    mFleet = fleet && fleet->MetaFleet() ? fleet : nullptr;
    if (old && old->CurrentContext()) old->Node().SetItem("trackMetaView", 0);
    Show();
}

void FleetFollowCamera::Show() {
    const Ref<ProxyFleet> fleet = mFleet.Hold();
    const Ref<MetaFleetController> there = fleet ? fleet->MetaFleet() : nullptr;
    if (!there) return;
    fleet->Node().SetItem("trackMetaView", 1);
    IShownMap* shown = ShownMapOf(*there);
    if (!shown) return doors::Views::RequestMetaView(there->MapId(), nullptr);
    // A market hides the fleets that are docked there, so the camera follows the market instead.
    const Ref<MetaMarketController> market = there->GetAttachedBlackedMarket();
    shown->Follow(market ? static_cast<MetaObjectController*>(market.Get()) : there.Get());
    // `shown->Follow` may have called `Stop`, so the fleet is set again
    mFleet = fleet.Get();
    mMapFleet = there.Get();
}

void FleetFollowCamera::OnMetaFleetChanged(const ProxyFleet& fleet) {
    if (&fleet != mFleet.Get() || !doors::Maps::Shown() || doors::Views::ChangeViewPending()) return;
    const Ref<MetaFleetController> there = fleet.MetaFleet(), before = mMapFleet.Hold();
    const bool isInMenu = doors::Hud::IsCurrentContextTarget(fleet)
        || (before && doors::Hud::IsCurrentContextTarget(*before));
    // Following the fleet to another map would close the open context menu. If this menu is about another object, the
    // player still needs it, so the camera no longer follows the fleet.
    if (there && !ShownMapOf(*there) && doors::Hud::IsContextMenuOpen() && !isInMenu) Stop();
    else Show();
}

void FleetFollowCamera::ResponseOnViewSwitch() {
    const Ref<ProxyFleet> fleet = mFleet.Hold();
    if (!fleet) return;
    const Ref<MetaFleetController> there = fleet->MetaFleet();
    if (there && ShownMapOf(*there)) Show();
    else Stop();  // the player has opened another view
}

void FleetFollowCamera::Locate(std::string_view fleetId) {
    const Ref<ProxyFleet> fleet = mFleets.GetFleetFromBaseId(fleetId);
    const Ref<BaseController> base = mFleets.BaseControl();
    if (!fleet || !base || doors::RootView::TutorialState() == TutorialStateType::Active) return;
    if (fleet->MapID() > 0) Follow(fleet.Get());
    else if (!FleetLaunch::ShowWarningForFleetAction(*base)) OpenDialog<FleetManagerInitData>(fleetId);
}

}  // namespace qd
