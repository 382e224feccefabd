#include "Game/Controllers/Meta/Fleets/FleetMapConnections.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include <set>

namespace qd {

void FleetMapConnections::Dispose() {
    Disposable::Dispose();
    for (auto& [mapId, handle] : std::exchange(mMaps, {})) handle->Dispose();
}

bool FleetMapConnections::Connect(int mapId) {
    if (mMaps.contains(mapId)) return true;
    if (doors::RootView::TutorialState() == TutorialStateType::Active) return false;
    const Ref<MetaConnectionHandle> handle = doors::Maps::Connect(mapId, MetaConnectionType::Fleet);
    if (!handle || handle->IsDisposed()) return false;
    mMaps.emplace(mapId, handle);
    handle->Controller()->OnFleetControllerReady.Add<&FleetMapConnections::MarkChanged>(this);
    return true;
}

void FleetMapConnections::Update() {
    // When the connection for maps is lost, all maps are disposed. The maps of fleets are then connected again.
    if (std::erase_if(mMaps, [](const auto& entry) { return entry.second->IsDisposed(); }) > 0) mHasChanged = true;
    if (!std::exchange(mHasChanged, false)) return;
    std::set<int> wanted;
    const std::vector<Ref<ProxyFleet>> fleets = mFleets.ProxyFleets();
    for (const Ref<ProxyFleet>& fleet : fleets)
        if (const int mapId = fleet->MapID(); mapId > 0 && wanted.insert(mapId).second && !Connect(mapId))
            mHasChanged = true;
    for (const Ref<ProxyFleet>& fleet : fleets) {
        const Ref<MetaController> map = doors::Maps::Find(fleet->MapID());
        const auto isIt = [&](const MetaFleetController& there) {
            return !there.IsDisposed() && there.FleetControllerReady() && there.IsOwnedByLocalPlayer()
                && ToText(there.FleetId()) == fleet->Id();
        };
        if (!fleet->IsDisposed()) fleet->SetMetaFleet(map ? map->FindObj<MetaFleetController>(isIt) : nullptr);
    }
    for (auto next = mMaps.begin(); next != mMaps.end();) {
        const auto entry = next++;
        if (wanted.contains(entry->first)) continue;
        const Ref<MetaConnectionHandle> handle = entry->second;
        mMaps.erase(entry);
        handle->Dispose();
    }
}

}  // namespace qd
