#pragma once
#include "Game/Data/MapViewParams.h"
#include "Game/Views/Maps/MetaView.h"
#include "Game/Visual/RingDust.h"
#include "Game/Visual/RingProjection.h"
#include "Lib/Core/Data/RealtimeParameters.h"

namespace qd {

// A planet with its bases, fleets and other objects. Its map is bent into a ring, which the player turns by scrolling.
class PlanetView : public MetaView {
public:
    // `sector` is the connection to the planet's sector. The view keeps it open so that the player can go there without
    // waiting.
    PlanetView(Ref<MetaConnectionHandle> planet, Ref<MetaConnectionHandle> sector);
    static PlanetView* Current() { return dynamic_cast<PlanetView*>(ISceneView::Current()); }
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Update(float dt) override;
    void Dispose() override;
    const MetaViewParams& Look() const override { return *mLook; }

    void InitCameraPosition(SceneObject& camera) override;
    void SetScrollPos(Vector2& position, SceneObject& camera) override;
    Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override;
    Vector2 ToDisplayPos(const Vector2& game) const override { return Ring().Shown(game); }
    Vector2 UnitOnMap() const override { return Vector2(1, -1) * (InterfaceUnit() / Ring().Scale()); }
    Vector2 ToGroundPlane(const Vector2& place) const override;
    float Heading(const Vector2& place, float degrees) const override;
protected:
    Cameras MakeCameras() override;
    void PlaceCameras() override;
    const CommonViewParams* GetCommonViewParams() const override { return mLook.Get(); }
    MetaObjectController* PlayersHomeOnMap() const override;
    MetaObjectController* EntranceOf(const ProxyFleet& fleet) const override;
    int SegmentCount(const Vector2& way) const override;
    Vector2 InitialCameraPosition() const override;
private:
    struct Band {
        Ref<GfxShape> Line;
        const PlanetViewParams::BandParams* Look;
    };
    RingProjection Ring() const;
    PlanetController& Planet() const { return static_cast<PlanetController&>(ShownController()); }
    std::string LookOfPlanet() const;
    void ShowPlanet();
    void PlaceBands();
    const RealtimeParameters<PlanetViewParams> mParams{PlanetViewParams::URL};
    Ref<const PlanetViewParams> mLook;
    const Ref<MetaConnectionHandle> mSector;
    WeakRef<Camera> mGround;
    std::vector<Band> mBands;
    Ref<RingDust> mDust;
    std::string mPlanetLook;
    float mBelow = 0;  // the map's x coordinate at the lowest point of the ring
};

}  // namespace qd
