#pragma once
#include "Game/Controllers/GameController.h"
#include "Game/Controllers/Meta/MapAIFleets.h"
#include "Game/Controllers/Meta/MapBattles.h"
#include "Game/Controllers/Meta/MapWarps.h"
#include "Game/Utils/MapGeometry.h"
#include "Game/Utils/PlanetBackgroundHelper.h"
#include "Lib/Engine/Event/Process.h"

namespace qd {

class MetaEscalationController;

// A map of a sector or planet. It has a controller for each object on the map, whose class is chosen in
// `MetaObjectTypes.cpp`. The values of the objects are in the data tree, below "instances.meta.MAP". The map exists
// while there is a `MetaConnectionHandle` for it. Main thread; any event handler may dispose the map.
class MetaController : public GameController {
protected:
    using Text = std::string_view;
public:
    static constexpr Text CONTEXT_META_CONTEXT_MENU = "meta.contextMenu",
                          CONTEXT_META_CONTEXT_MENU_MAPTYPE = "meta.contextMenu.mapType",
                          CONTEXT_META_CONTEXT_MENU_MAPID = "meta.contextMenu.mapId";

    static Ref<MetaController> Make(Ref<SectorGatewayConnection> comms, int mapId);
    void Dispose() override;
    virtual bool IsSectorMap() const = 0;
    const Ref<SectorGatewayConnection>& SectorComms() const { return mSectorComms; }  // null once the map is disposed

    // Handles a line from the map's server. The first line has the map's size. It is repeated when the server sends the
    // whole map again.
    bool Dispatch(Tokens line) override;
    void Clear() override;
    void PrepareForServerReload() { Clear(); }
    bool IsConnected() const { return mIsConnected; }
    bool InitialDataLoaded() const { return mInitialDataLoaded; }
    const MapGeometry& Geometry() const { return mGeometry; }

    // ---- Parts of the map ----

    MapBattles& Battles() { return mBattles; }
    MapAIFleets& Fleets() { return mFleets; }
    MapWarps& Warps() { return mWarps; }
    // For timers that needn't be exact: they are updated once a second.
    MultiProgressProcess& Timers() { return *mTimers; }

    // If an object needs another object that the server hasn't sent yet, it waits here.
    // `waiting.ProcessPendingDependency` is called when the object `id` exists.
    void AddObjectDependencyPending(Text id, MetaObjectController& waiting);
    void RemoveObjectDependencyPending(Text id, const MetaObjectController& waiting);

    void AddInstance(const NewObject& line) override;
    // Throws `BadLine` if a new battle can't have this name, for example because an object of the map has it.
    void CheckBattleName(Text name) const;

    Event<MetaObjectController&> OnNewObject;
    Event<> OnInitialDataLoaded;                         // raised each time the server has sent the whole map
    Event<MetaFleetController&> OnFleetControllerReady;  // the server has sent the whole fleet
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
    MapGeometry mGeometry;
    MapBattles mBattles{*this};
    MapAIFleets mFleets{*this};
    MapWarps mWarps{*this};
    const Ref<MultiProgressProcess> mTimers = New<MultiProgressProcess>();
    std::map<std::string, std::vector<WeakRef<MetaObjectController>>, std::less<>> mWaiting;
    bool mIsConnected = false, mInitialDataLoaded = false, mHasReportedMissingType = false;
};

// The map of a sector.
class SectorController : public MetaController {
public:
    SectorController(Ref<SectorGatewayConnection> comms, int mapId);
    Text ControllerTypeName() const override { return "SectorController"; }
    bool IsSectorMap() const override { return true; }
    bool Dispatch(Tokens line) override { return SIZE.Dispatch(*this, line) || MetaController::Dispatch(line); }
    WeakRef<MetaObjectController> PlayerPlanetController;
private:
    static const LineTable<SectorController> SIZE;
    void RegisterTypes();
    void ResponseOnSize(float size);
};

// The map of a planet.
class PlanetController : public MetaController {
public:
    PlanetController(Ref<SectorGatewayConnection> comms, int mapId);
    Text ControllerTypeName() const override { return "PlanetController"; }
    bool IsSectorMap() const override { return false; }
    bool Dispatch(Tokens line) override { return SIZE.Dispatch(*this, line) || MetaController::Dispatch(line); }
    // No value until the server has sent the background.
    const std::optional<PlanetBackgroundHelper>& PlanetBackground() const { return mPlanetBackground; }
    WeakRef<MetaObjectController> PlayerBaseController;
private:
    static const LineTable<PlanetController> SIZE;
    void RegisterTypes();
    void ResponseOnSize(float width, float height, std::optional<PlanetBackgroundHelper> background);
    std::optional<PlanetBackgroundHelper> mPlanetBackground;
};

}  // namespace qd
