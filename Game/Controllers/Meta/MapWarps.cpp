/*
 * Tracks the fleets that are arriving on a map or leaving it, from the first notice until the
 * warp's time is up. `AddWarpIn` and `OnFleetWarpOut` both end in `Add`, which stores the warp,
 * starts a timer for the rest of its duration and raises `OnWarp`. The timer calls
 * `OnWarpComplete`, which removes the warp; `Clear` ends all warps early.
 */
#include "Game/Controllers/Meta/MapWarps.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

// The start is moved back by the part that has already passed: with a progress of 0.25 and a
// duration of 8 seconds, the warp began 2 seconds ago.
MetaWarpController::MetaWarpController(MapWarps& warps, int id, Beginning beginning)
    : mWarps(warps), mId(id), mIs(std::move(beginning)),
      mStartTime(TimeManager::GetRealTimeSinceStartup() - static_cast<double>(mIs.Progress * mIs.Duration)) {
    if (mIs.Fleet) mIs.Fleet->OnDisposed.Add<&MetaWarpController::OnFleetDisposed>(this);
}

// A duration of 0 counts as finished. The result can exceed 1 if it is read after the end.
float MetaWarpController::Progress() const {
    return mIs.Duration > 0 ? static_cast<float>(TimeManager::GetRealTimeSinceStartup() - mStartTime) / mIs.Duration
                            : 1;
}

bool MetaWarpController::IsWarpAlive() const { return mIs.Type == WarpType::In || IsAlive(mIs.Fleet.Get()); }

Vector2 MetaWarpController::Pos() const {
    if (!IsWarpAlive()) return {};
    return mIs.Fleet ? mIs.Fleet->Pos() : mIs.Pos;
}

void MetaWarpController::OnWarpComplete() {
    // Erasing the warp from the map may drop the last other reference, so this one keeps the
    // object alive until `Dispose` returns.
    const Ref<MetaWarpController> held = this;
    Displayed = true;
    mWarps.mWarps.erase(mId);
    Dispose();
}

// The fleet's id is the part before the first slash: "f12/x" gives "f12". Without a slash, the
// whole text is the id.
void MapWarps::AddWarpIn(Vector2 pos, std::string_view fleetInfo, float progress, float duration) {
    Add({.Type = MetaWarpController::WarpType::In,
        .FleetId = std::string(fleetInfo.substr(0, fleetInfo.find('/'))),
        .Pos = pos,
        .Progress = progress,
        .Duration = duration,
        .Look = MetaWarp::GetWarpType(fleetInfo, true)});
}

void MapWarps::OnFleetWarpOut(
    MetaFleetController& fleet, float progress, float duration, int look, bool isUninterruptable) {
    Add({.Type = MetaWarpController::WarpType::Out,
        .FleetId = fleet.Id(),
        .Pos = fleet.Pos(),
        .Progress = progress,
        .Duration = duration,
        .Look = MetaWarp::GetWarpType(fleet, look, false, isUninterruptable),
        .Fleet = &fleet});
}

void MapWarps::Add(MetaWarpController::Beginning beginning) {
    beginning.Progress = std::clamp(beginning.Progress, 0.f, 1.f);
    const float rest = (1 - beginning.Progress) * beginning.Duration;
    const Ref<MetaWarpController> warp = New<MetaWarpController>(*this, mWarpCount++, std::move(beginning));
    // Stored before the event is raised, so handlers already find the warp in `All`. The local
    // reference keeps it alive even if a handler clears the warps.
    mWarps.emplace(warp->Id(), warp);
    mMap.Timers().AddProcess(
        "warp" + ToText(warp->Id()), rest, Call::Make<&MetaWarpController::OnWarpComplete>(warp.Get()));
    OnWarp.Raise(*warp);
}

void MapWarps::Clear() {
    // The member is emptied before the loop, so code that runs during a disposal sees no warps and
    // can't disturb the iteration.
    for (const auto& [id, warp] : std::exchange(mWarps, {})) {
        mMap.Timers().RemoveProcess("warp" + ToText(id));
        warp->Dispose();
    }
}

}  // namespace qd
