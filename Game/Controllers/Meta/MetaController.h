#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Meta/MapBattles.h"
#include "Game/Controllers/Meta/MapFleets.h"
#include "Game/Controllers/Meta/MapWarps.h"
#include "Game/Utils/MapSpace.h"
#include "Game/Utils/PlanetBackgroundHelper.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class MetaEscalationController;

// One map that the client follows, a sector's or a planet's: a controller for each of its objects, at
// "instances.meta.MAP". It lives as long as somebody holds a `MetaConnectionHandle` to it. `MetaKinds.cpp` says which
// class mirrors what. Main thread; any event may dispose it.
class MetaController : public GameController {
protected:
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_META_CONTEXT_MENU = "meta.contextMenu",
                          CONTEXT_META_CONTEXT_MENU_MAPTYPE = "meta.contextMenu.mapType",
                          CONTEXT_META_CONTEXT_MENU_MAPID = "meta.contextMenu.mapId";

    static Ref<MetaController> Make(Ref<SectorGatewayConnection> comms, int mapId);  // of the map's kind
    void Dispose() override;
    virtual bool IsSectorMap() const = 0;
    const Ref<SectorGatewayConnection>& SectorComms() const { return mSectorComms; }  // empty once it is disposed

    // A line from the map's server. The first one tells the map's size, and again whenever the whole map is sent anew.
    bool Dispatch(Tokens line) override;
    void Clear() override;
    void PrepareForServerReload() { Clear(); }
    bool IsConnected() const { return mIsConnected; }
    bool InitialDataLoaded() const { return mInitialDataLoaded; }
    const MapSpace& Space() const { return mSpace; }

    // ---- Parts of the map ----

    MapBattles& Battles() { return mBattles; }
    MapFleets& Fleets() { return mFleets; }
    MapWarps& Warps() { return mWarps; }
    // Runs timers that needn't be exact: it updates them once a second.
    MultiProgressProcess& Timers() { return *mTimers; }

    // The server may name an object before it sends it. `waiting` then gets `ProcessPendingDependency` when the object
    // comes.
    void AddObjectDependencyPending(Text id, MetaObjectController& waiting);
    void RemoveObjectDependencyPending(Text id, const MetaObjectController& waiting);

    void AddInstance(const NewInstance& line) override;
    // throws `BadLine` if an object has this name: the nodes of battles and objects stand side by side
    void CheckBattleName(Text name) const;

    Event<MetaObjectController&> OnNewObject;
    Event<> OnInitialDataLoaded;                         // each time the map is sent anew
    Event<MetaFleetController&> OnFleetControllerReady;  // the fleet's data is complete
    Event<MetaEscalationController&> OnMetaEscalationReady;

protected:
    MetaController(Ref<SectorGatewayConnection> comms, int mapId);
    void ResponseOnMetaSize(Vector2 size, const Rect& bounds);
    void Forget(ObjectController& object) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaController>();
    static const LineTable<MetaController> LINES;
    void RegisterTypes();
    void ResponseOnInstanceCreated(Text id, Text type, std::optional<Text> secondaryType);
    std::string KindOf(Text id, Text type, Text secondaryType);
    void ResponseOnAllDataSent();
    void ResponseOnWarpIn(int x, int y, Text fleetInfo, float progress, int duration, Text receiverInfo);
    void ResponseOnWarpInCancel(Text id);

    Ref<SectorGatewayConnection> mSectorComms;
    MapSpace mSpace;
    MapBattles mBattles{*this};
    MapFleets mFleets{*this};
    MapWarps mWarps{*this};
    const Ref<MultiProgressProcess> mTimers = New<MultiProgressProcess>();
    std::map<std::string, std::vector<WeakRef<MetaObjectController>>, std::less<>> mWaiting;
    bool mIsConnected = false, mInitialDataLoaded = false, mHasReportedMissingType = false;
};

class SectorController : public MetaController {
public:
    SectorController(Ref<SectorGatewayConnection> comms, int mapId);
    Text ControllerTypeName() const override { return "SectorController"; }
    bool IsSectorMap() const override { return true; }
    bool Dispatch(Tokens line) override { return SIZE.Dispatch(*this, line) || MetaController::Dispatch(line); }
    WeakRef<MetaObjectController> PlayerPlanetController;  // the planet where the player's base is
private:
    static const LineTable<SectorController> SIZE;
    void RegisterTypes();
    void ResponseOnSize(float size);
};

class PlanetController : public MetaController {
public:
    PlanetController(Ref<SectorGatewayConnection> comms, int mapId);
    Text ControllerTypeName() const override { return "PlanetController"; }
    bool IsSectorMap() const override { return false; }
    bool Dispatch(Tokens line) override { return SIZE.Dispatch(*this, line) || MetaController::Dispatch(line); }
    // Empty until the server has sent it.
    const std::optional<PlanetBackgroundHelper>& PlanetBackground() const { return mPlanetBackground; }
    WeakRef<MetaObjectController> PlayerBaseController;
private:
    static const LineTable<PlanetController> SIZE;
    void RegisterTypes();
    void ResponseOnSize(float width, float height, std::optional<PlanetBackgroundHelper> background);
    std::optional<PlanetBackgroundHelper> mPlanetBackground;
};

}  // namespace qd
