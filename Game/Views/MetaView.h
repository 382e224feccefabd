#pragma once
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaConnections.h"
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Views/CommonView.h"

namespace qd {

class MetaFleetController;

// What both kinds of maps have in common: a picture for each object of the map, with its name, and what the player's taps mean. It keeps
// the connection to its map. How an object looks is a row of `MapLooks.cpp`. Main thread.
class MetaView : public CommonView, public IMapView, public IShownMap {
public:
    explicit MetaView(Ref<MetaConnectionHandle> connection);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    void Dispose() override;
    bool IsMap() const override { return true; }

    // ---- For what stands on it ----

    MapLabels& Labels() override { return *mLabels; }
    float Unit() const override;
    float PictureScale() const override;

    // ---- For fleets ----

    MetaController& ShownController() const override { return static_cast<MetaController&>(Controller()); }
    void Follow(MetaObjectController* object) override;
    void OnNoFleetSelected() override {}
    void ForgetNextTapMoves() override { mNextTapMoves = false; }
    bool FindTargetClosestToHome(const FleetTarget& target) override;
    Vector2 HomePos() const override;
protected:
    virtual MetaObjectController* PlayersPlace() const = 0;     // their planet, or their base on it; null when it isn't here
private:
    void OnNewControllerObject(MetaObjectController& object);
    void OnFleetControllerReady(MetaFleetController& fleet);
    void Load(MetaObjectController& object);
    void OnInitialDataLoaded() { ControllerDataLoaded(); }
    void OnMetaInstanceLoaded(Ref<Entity> entity, ObjectController& controller, MultiStageCallback* stage);
    const Ref<MetaConnectionHandle> mConnection;
    WeakRef<MapLabels> mLabels;
    WeakRef<Layer> mObjects;
    bool mNextTapMoves = false;
};

}  // namespace qd
