#pragma once
#include "Game/Controllers/Meta/MetaWarp.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include <map>

namespace qd {

class MapWarps;
class MetaController;
class ObjectController;

// A fleet that arrives on a map or leaves it. Players see and hear this for some seconds. The map may not have the
// fleet's object yet, or no longer have it.
class MetaWarpController : public Disposable {
public:
    enum class WarpType { In, Out };
    struct Beginning {
        WarpType Type;
        std::string FleetId;
        Vector2 Pos;
        float Progress, Duration;  // `Progress` is from 0 to 1; `Duration` is in seconds
        MetaWarp::WarpDetails Look;
        Ref<MetaFleetController> Fleet = nullptr;  // only set if the fleet leaves the map
    };
    MetaWarpController(MapWarps& warps, int id, Beginning beginning);
    int Id() const { return mId; }
    WarpType Type() const { return mIs.Type; }
    const std::string& MetaFleetId() const { return mIs.FleetId; }
    const MetaWarp::WarpDetails& WarpURL() const { return mIs.Look; }
    float Duration() const { return mIs.Duration; }
    float Progress() const;  // 0 at the start, 1 at the end
    Vector2 Pos() const;
    bool IsWarpAlive() const;  // false if the fleet that leaves was disposed
    bool Displayed = false;

private:
    friend class MapWarps;
    void OnWarpComplete();
    void OnFleetDisposed() { Displayed = true; }  // no effects are shown for a fleet that is gone
    MapWarps& mWarps;
    const int mId;
    Beginning mIs;
    const double mStartTime;  // seconds since the start of the game, in real time
};

// The fleets that arrive on a map or leave it now. Main thread; any event handler may dispose the map.
class MapWarps {
public:
    explicit MapWarps(MetaController& map) : mMap(map) {}
    void AddWarpIn(Vector2 pos, std::string_view fleetInfo, float progress, float duration);
    void OnFleetWarpOut(MetaFleetController& fleet, float progress, float duration, int look, bool isUninterruptable);
    void Clear();

    // The key is the warp's id. Ids aren't used again.
    const std::map<int, Ref<MetaWarpController>>& All() const { return mWarps; }
    // Raised for each new warp. A view that is created later finds the current warps in `All`.
    Event<MetaWarpController&> OnWarp;
    Event<std::string_view> OnWarpCancel;  // the id of an object whose warp effects must end
private:
    friend class MetaWarpController;
    void Add(MetaWarpController::Beginning beginning);
    MetaController& mMap;
    std::map<int, Ref<MetaWarpController>> mWarps;
    int mWarpCount = 0;
};

}  // namespace qd
