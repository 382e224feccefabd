/*
 * Decides which maps the server sends, and at which level of detail, by counting the handles that
 * callers hold. `ConnectMeta` opens a map or raises its level, and disposing a handle leads to
 * `Release`, which lowers the level or closes the map. Incoming lines pass through `Dispatch` to
 * the listeners and then to the map. Request times are kept per map, so that the end of an
 * outdated answer isn't taken for the end of the newest one.
 */
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

// ---- Handles ----

MetaConnectionHandle::MetaConnectionHandle(MetaConnections& connections, MetaController& map, MetaConnectionType type)
    : mConnections(&connections), mController(&map), mType(type) {}

// A handle that is destroyed while its map is still alive is reported and then released here. If
// the map is already gone, `IsDisposed` is true and nothing is left to do, so `Controller` isn't
// null in the log call.
MetaConnectionHandle::~MetaConnectionHandle() {
    if (MetaConnectionHandle::IsDisposed()) return;
    constexpr Logger log = Log::GetLoggerForClass<MetaConnectionHandle>();
    log.Remote(
        "ERROR.MetaConnectionHandle.Destruct", "Meta connection handle not disposed. Map: ", Controller()->MapId());
    MetaConnectionHandle::Dispose();
}

MetaController* MetaConnectionHandle::Controller() const {
    MetaController* map = mController.Get();
    return IsAlive(map) ? map : nullptr;
}

void MetaConnectionHandle::Dispose() {
    // Asks the base class and not the override, which is also true when the map is gone. Such a
    // handle still has to be marked as disposed.
    if (Disposable::IsDisposed()) return;
    Disposable::Dispose();
    const Ref<MetaConnections> connections = mConnections.Hold();
    if (MetaController* map = connections ? Controller() : nullptr) connections->Release(map->MapId(), map, mType);
}

// ---- The maps ----

MetaConnections::MetaConnections() {
    doors::Maps::Connect.Set<&MetaConnections::ConnectMeta>(this);
    doors::Maps::Find.Set<&MetaConnections::Find>(this);
    doors::Maps::SetStaged.Set<&MetaConnections::SetStaged>(this);
    doors::Maps::RequestMissingMaps.Set<&MetaConnections::RequestMissingMaps>(this);
}

void MetaConnections::Dispose() {
    DisconnectAllMetaMaps();
    Disposable::Dispose();
}

Ref<MetaConnectionHandle> MetaConnections::ConnectMeta(int mapId, MetaConnectionType type) {
    const Ref<SectorGatewayConnection> comms = doors::RootView::SectorComms();
    if (!comms || IsDisposed()) return nullptr;
    auto found = mConnections.find(mapId);
    const bool isNew = found == mConnections.end();
    if (isNew) found = mConnections.emplace(mapId, Connection{MetaController::Make(comms, mapId), type}).first;
    const Ref<MetaController> map = found->second.Map;
    // The handle is counted before `RequestMap` runs, because that raises events whose handlers
    // may release other handles of this map. Without the count, they could close it.
    ++found->second.Handles[static_cast<size_t>(type)];
    const Ref<MetaConnectionHandle> handle = New<MetaConnectionHandle>(*this, *map, type);
    // Relies on the order of the enum. If a map is open as `Fleet`, asking for `Spectator` sends a
    // new request; if it is open as `Spectator`, asking for `Fleet` only adds to the count.
    if (isNew || type > found->second.Type) RequestMap(mapId, found->second, type);
    return handle;
}

void MetaConnections::RequestMap(int mapId, Connection& connection, MetaConnectionType type) {
    const Ref<MetaController> map = connection.Map;
    connection.Type = type;
    if (const Ref<SectorGatewayConnection> comms = map->SectorComms()) {
        // While the connection isn't enabled, no answer is expected and no time is recorded. The
        // flag lets `RequestMissingMaps` ask again later.
        connection.IsUnsent = !comms->IsEnabled();
        if (!connection.IsUnsent) mRequestTimes[mapId].push_back(TimeManager::GetTimeSeconds());
        if (type == MetaConnectionType::Spectator) comms->ConnectToMeta(mapId);
        else if (type == MetaConnectionType::FleetExtended) comms->ConnectToMetaFleetExtended(mapId);
        else comms->ConnectToMetaFleet(mapId);
    }
    map->PrepareForServerReload();  // last, since its event handlers may close this map and so delete `connection`
}

void MetaConnections::SetStaged(int mapId) {
    if (const auto found = mConnections.find(mapId); found != mConnections.end()) found->second.IsUnsent = true;
}

void MetaConnections::RequestMissingMaps() {
    std::vector<int> unsent;  // collected first, since `RequestMap` may change `mConnections`
    for (const auto& [mapId, connection] : mConnections)
        if (connection.IsUnsent) unsent.push_back(mapId);
    // Each map is looked up again, because an earlier request in this loop may have closed it.
    for (const int mapId : unsent)
        if (const auto found = mConnections.find(mapId); found != mConnections.end())
            RequestMap(mapId, found->second, found->second.Type);
}

// If the server hasn't sent a map within this number of seconds after the request, the client no longer expects it. For
// example, the map may have been closed before the server could send it.
static constexpr double MAX_WAIT = 15;

static bool HasRequestTimedOut(double requestTime) { return TimeManager::GetTimeSeconds() > requestTime + MAX_WAIT; }

// Called when the server has sent "eof", the end of a map. Returns true if the map was requested several times. The
// server will then send the whole map again, so the map isn't complete yet.
bool MetaConnections::IsAnswerToOldRequest(int mapId) {
    // Each "eof" answers the oldest request that hasn't timed out. With requests at 0 and 3
    // seconds, an "eof" at 5 removes the first, and the result is true. The next one, at 7,
    // removes the second, and the result is false, so that line reaches the map.
    std::vector<double>& times = mRequestTimes[mapId];
    std::erase_if(times, &HasRequestTimedOut);
    if (!times.empty()) times.erase(times.begin());
    if (times.empty()) return false;
    // The times still in the list aren't later than now, so after 16 seconds all of them are past
    // the limit of 15.
    Scheduler::Inst().Register(New<ScheduledCall>(Call::Make<&MetaConnections::EndWaiting>(this, mapId), MAX_WAIT + 1));
    return true;
}

// Called when the server has had enough time to answer all requests for this map, and won't send the map again. So the
// map counts as complete now, unless there is a newer request.
void MetaConnections::EndWaiting(int mapId) {
    constexpr Text END[] = {"eof"};
    std::vector<double>& times = mRequestTimes[mapId];
    // If nothing has expired, the awaited "eof" has arrived or only newer requests are open. If a
    // time is left, a newer request is still waiting. In the example above, without a second
    // "eof", the check at 21 seconds removes the 3 and completes the map.
    if (std::erase_if(times, &HasRequestTimedOut) == 0 || !times.empty()) return;
    // Goes straight to the map, so the listeners for "eof" aren't called by this.
    if (const Ref<MetaController> map = Find(mapId)) map->Dispatch(END);
}

void MetaConnections::Release(int mapId, const MetaController* map, MetaConnectionType type) {
    const auto found = mConnections.find(mapId);
    // The map may have been closed and opened again under the same id. A handle of the earlier map
    // must not lower the counts of the new one.
    if (found == mConnections.end() || found->second.Map.Get() != map) return;
    auto& [held, current, handles, isUnsent] = found->second;
    // These names are references into the array, so they show the new counts after the decrement
    // below. Their order must match the enum, whose values are the indexes.
    const auto& [fleet, extended, spectator] = handles;
    log.Info("Destroying meta connection handle. MapId: ", mapId, ", ConnectionType: ", ToText(type),
        ", Fleet: ", fleet, ", Fleet Extended: ", extended, ", Spectator: ", spectator);
    --handles[static_cast<size_t>(type)];
    if (fleet + extended + spectator == 0) {
        log.Info("Closing map connection as there are no more references to ", mapId);
        // `held` lies inside the entry that is erased next, so a separate reference is needed to
        // disconnect and dispose the map.
        const Ref<MetaController> last = held;
        mConnections.erase(found);
        if (const Ref<SectorGatewayConnection> comms = last->SectorComms()) comms->DisconnectMeta(mapId);
        last->Dispose();
    } else if (type == MetaConnectionType::Spectator && spectator == 0) {
        // The last viewer has left but fleets still need the map, so it is requested again at the
        // highest level that still has a handle.
        RequestMap(mapId, found->second, extended > 0 ? MetaConnectionType::FleetExtended : MetaConnectionType::Fleet);
    }
}

void MetaConnections::DisconnectAllMetaMaps() {
    // The member is emptied first, so a handle that is released during a disposal finds no entry,
    // and no map is closed twice.
    for (const auto& [mapId, connection] : std::exchange(mConnections, {})) {
        if (const Ref<SectorGatewayConnection> comms = connection.Map->SectorComms(); comms && comms->Connected())
            comms->DisconnectMeta(mapId);
        connection.Map->Dispose();
    }
}

Ref<MetaController> MetaConnections::Find(int mapId) const {
    const auto found = mConnections.find(mapId);
    return found == mConnections.end() ? nullptr : found->second.Map;
}

std::vector<Ref<MetaController>> MetaConnections::ActiveMetaMapControllers() const {
    std::vector<Ref<MetaController>> maps;
    for (const auto& [mapId, connection] : mConnections) maps.push_back(connection.Map);
    return maps;
}

void MetaConnections::SendMetaKeepAlive() const {
    const Ref<SectorGatewayConnection> comms = doors::RootView::SectorComms();
    if (!comms || !comms->Connected()) return;
    for (const int mapId : {doors::Maps::HomePlanet(), doors::Maps::HomeSector()})
        if (mConnections.contains(mapId)) comms->Ping(mapId, ToText(TimeManager::GetTimeSeconds()));
}

bool MetaConnections::Dispatch(Tokens line, int mapId) {
    if (line.empty()) return false;
    // Listeners get the line even if the map isn't connected. The map is looked up after them,
    // because a handler may have closed it.
    if (const auto found = mListeners.find(line[0]); found != mListeners.end()) found->second.Raise(line, mapId);
    if (line[0] == "eof" && IsAnswerToOldRequest(mapId)) return true;
    const Ref<MetaController> map = Find(mapId);
    return map && map->Dispatch(line);
}

}  // namespace qd
