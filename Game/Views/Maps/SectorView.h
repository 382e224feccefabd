#pragma once
#include "Game/Data/MapViewParams.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Data/RealtimeParameters.h"

namespace qd {

// A sector: its star, the planets that go round it, gates and fleets, seen at a slant.
class SectorView : public MetaView {
public:
    explicit SectorView(Ref<MetaConnectionHandle> connection);
    static SectorView* Current() { return dynamic_cast<SectorView*>(ISceneView::Current()); }
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    const MetaViewParams& Look() const override { return *mLook; }
    Vector2 UnitOnMap() const override;
protected:
    Cameras MakeCameras() override;
    void PlaceCameras() override;
    const CommonViewParams* GetCommonViewParams() const override { return mLook.Get(); }
    MetaObjectController* PlayersHomeOnMap() const override;
    // in sectors other than the player's own, the gate on the way home
    MetaObjectController* Entrance() const override;
    MetaObjectController* EntranceOf(const ProxyFleet& fleet) const override;
    Vector2 InitialCameraPosition() const override;
private:
    Rect KeyObjectBounds() const;
    float MaxVisibleHeight() const;
    float Tilt() const;  // degrees
    const RealtimeParameters<SectorViewParams> mParams{SectorViewParams::URL};
    Ref<const SectorViewParams> mLook;
    WeakRef<Camera> mTilted;
    float mAspect = 0;
};

}  // namespace qd
