#pragma once
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Entity/Meta/MapLoop.h"
#include "Game/Visual/MapLabels.h"
#include "Game/Visual/MapRing.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

class MapWay;
class MetaFleet;
class MetaObjectController;
class MetaObjectParams;
class MetaViewParams;

// What things on a map ask of the view that shows them.
class IMapView {
public:
    virtual const MetaViewParams& Look() const = 0;
    virtual MapLabels& Labels() = 0;
    virtual SceneObject& Scene() const = 0;
    virtual float Unit() const = 0;         // one of the interface, on the display
    virtual Vector2 UnitOnMap() const = 0;  // the same along the map's x and y, near the middle of the screen
    // where rings and lines lie that are drawn on the ground
    virtual Vector2 Ground(const Vector2& place) const { return place; }
    // The heading as it is seen: 0 to the right, 90 up the screen.
    virtual float Heading(const Vector2& /*place*/, float degrees) const { return -degrees; }
    virtual void ShowWay(MapWay& way, const Vector2& from, const Vector2& to) const = 0;  // along the ground
    virtual bool TakeUsedPress() = 0;               // the press has opened a list already: its end chooses nothing
    virtual void BeginOrder(MetaFleet& fleet) = 0;  // the player drags from the fleet to its goal
    virtual float PictureScale() const = 0;         // pictures grow less than the ground when the camera comes near
protected:
    ~IMapView() = default;
};

// What stands or flies on a map: its picture, its name, and a ring while it is chosen. It follows its controller. The
// picture's record says how large it is, and a kind of its own adds what only that has: `MetaPlanet` its orbit.
class MetaObject : public ControlledEntity {
public:
    void SetView(IMapView& view) { mView = &view; }  // first; it lives longer than all that it shows
    void Init() override;
    void Dispose() override;
    void UpdateController() override;
    void Render(const Vector2& place) override;
    void Select() override;
    void Deselect() override;
    bool OnEnter() override { return false; }  // the pointer changes nothing
    bool OnLeave() override { return false; }
    bool OnInputChanged(ACTION_TYPE action) override;

    MetaObjectController* Shown() const { return mShown.Get(); }
    std::string ListName() const;                                            // all that its label says, in a line
    float SeenSize() const { return ScreenSize() * mView->PictureScale(); }  // in units of the interface
    bool IsFoe() const;                                                      // somebody whom the player may attack
    virtual Stance GetStance() const { return Stance::NONE; }                // its name is coloured by it
    void SetPointedAt(bool value);                                           // then its name comes before all others
    virtual bool MayStandAside() const { return false; }
    const Vector2& Aside() const { return mAside; }
    Vector2 FollowedPos() const override { return Pos() - mAside; }  // else the camera would tremble where many fly
    void StandAside(const Vector2& way) { mAsideGoal = way; }        // in the map's units; it takes a moment
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    void ExtractSize(GfxDisplay& display) override;
    IMapView& View() const { return *mView; }
    std::string_view SoundOfWarship() const;                    // the player's own and allies sound friendlier
    void RefreshLabel();                                        // its name and colours
    virtual std::string Name() const { return "[type.name]"; }  // with places to fill in
    virtual std::string SecondLine() const { return {}; }
    virtual std::string_view Sign() const { return {}; }  // an effect before its name
    // How bright its ring is, from 0 to 1: less for what the player need not look at.
    virtual float RingLight() const { return 1; }
    virtual float RoomBelow() const { return 4; }  // between its picture and its name, in units of the interface
    virtual bool IsFighting() const;
    virtual bool HasRing() const { return false; }  // also while it isn't chosen
    virtual MapLabel::Importance Importance() const { return MapLabel::PLACE; }
    virtual std::string_view SoundOfChoice() const { return "uiselectobject"; }
    virtual std::string_view Loop() const { return {}; }  // the sound that it makes; empty: none
    virtual float ScreenSize() const;                     // when it is farthest away, in units of the interface
private:
    void OnControllerPosChanged(Vector2 place) { SetPos(place + mAside); }
    void StepAside();
    void ScalePicture(float size);
    void ShowFight(const Vector2& seen, float size);
    void ShowEffects(const Vector2& seen);
    std::string ShownName() const;
    const MetaObjectParams* Record() const;
    IMapView* mView = nullptr;
    WeakRef<MetaObjectController> mShown;
    Ref<MapLabel> mLabel;
    Ref<MapLoop> mLoop;
    Vector2 mAside{}, mAsideGoal{};  // from where its controller is
    double mNextShot = 0;            // of its battle
    Ref<MapRing> mRing;              // made when it is first needed
    std::vector<FxHandle> mEffects;  // that its record places at it, in their order
    bool mIsPointedAt = false;
    Vector2 mPictureSize{1, 1}, mPictureSpot{0.5f, 0.5f};  // as it was drawn; a model has a square on the ground
};

}  // namespace qd
