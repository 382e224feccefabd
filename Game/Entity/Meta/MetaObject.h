#pragma once
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/Entity/Meta/MapSoundLoop.h"
#include "Game/Visual/MapLabels.h"
#include "Game/Visual/MapRing.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"

namespace qd {

class MapRoute;
class MetaFleet;
class MetaObjectController;
class MetaObjectParams;
class MetaViewParams;

// What objects on a map need from the view that shows them.
class IMapView {
public:
    virtual const MetaViewParams& Look() const = 0;
    virtual MapLabels& Labels() = 0;
    virtual SceneObject& Scene() const = 0;
    // how long one unit of the interface's layout is in the scene's coordinates
    virtual float InterfaceUnit() const = 0;
    // How long one unit of the interface's layout is along the map's x and y axes, near the middle of the screen.
    virtual Vector2 UnitOnMap() const = 0;
    // The position on the display of a ring or line that lies on the ground at `place`.
    virtual Vector2 ToGroundPlane(const Vector2& place) const { return place; }
    // The direction on the display for a direction on the map: 0 to the right, 90 up the screen.
    virtual float Heading(const Vector2& /*place*/, float degrees) const { return -degrees; }
    virtual void ShowRoute(MapRoute& route, const Vector2& from, const Vector2& to) const = 0;
    // Returns true if the press that ends now has already opened a list of objects. It mustn't select an object, too.
    virtual bool ConsumeUsedPress() = 0;
    virtual void BeginOrder(MetaFleet& fleet) = 0;  // the player drags from the fleet to its new goal
    // how large objects are drawn: 1 when the camera is farthest away, and more when it is near
    virtual float PictureScale() const = 0;
protected:
    ~IMapView() = default;
};

// An object on a map: its picture, its name, and a ring while it is selected. It follows its controller. Subclasses add
// what only one kind of object has.
class MetaObject : public ControlledEntity {
public:
    void SetView(IMapView& view) { mView = &view; }  // call this first; the view lives longer than its objects
    void Init() override;
    void Dispose() override;
    void UpdateController() override;
    void Render(const Vector2& place) override;
    void Select() override;
    void Deselect() override;
    bool OnEnter() override { return false; }
    bool OnLeave() override { return false; }
    bool OnInputChanged(ACTION_TYPE action) override;

    MetaObjectController* Shown() const { return mShown.Get(); }
    std::string ListName() const;  // the texts of the object's label in one line
    float SeenSize() const { return ScreenSize() * mView->PictureScale(); }  // in units of the interface
    bool IsFoe() const;
    virtual Stance GetStance() const { return Stance::NONE; }  // decides the colour of the object's name
    void SetPointedAt(bool value);  // if true, the name is shown even where there is no room for all names
    virtual bool MayBeMovedAside() const { return false; }
    const Vector2& DisplayOffset() const { return mDisplayOffset; }
    // The camera follows the position without `mDisplayOffset`. Otherwise it would shake where many fleets fly.
    Vector2 FollowedPos() const override { return Pos() - mDisplayOffset; }
    // Lets the object move smoothly to a place beside its real position. `way` is the distance in units of the map.
    void MoveAside(const Vector2& way) { mDisplayOffsetGoal = way; }
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    void ExtractSize(GfxDisplay& display) override;
    IMapView& View() const { return *mView; }
    std::string_view SoundOfWarship() const;
    void RefreshLabel();
    virtual std::string Name() const { return "[type.name]"; }  // a text with placeholders for values of the data tree
    virtual std::string SecondLine() const { return {}; }
    // the name of the small symbol before the object's name; may be empty
    virtual std::string_view Sign() const { return {}; }
    // From 0 to 1. Rings of objects that matter less to the player are less bright.
    virtual float RingBrightness() const { return 1; }
    // the gap between the object's picture and its name, in units of the interface
    virtual float GapAboveName() const { return 4; }
    virtual bool IsFighting() const;
    virtual bool HasRing() const { return false; }  // whether there is also a ring while the object isn't selected
    virtual MapLabel::Importance Importance() const { return MapLabel::PLACE; }
    virtual std::string_view SelectionSound() const { return "uiselectobject"; }
    // the name of a sound that the object makes all the time; may be empty
    virtual std::string_view Loop() const { return {}; }
    virtual float ScreenSize() const;  // the picture's size when the camera is farthest away, in units of the interface
private:
    void OnControllerPosChanged(Vector2 place) { SetPos(place + mDisplayOffset); }
    void UpdateDisplayOffset();
    void ScalePicture(float size);
    void ShowFight(const Vector2& seen, float size);
    void ShowEffects(const Vector2& seen);
    std::string ShownName() const;
    const MetaObjectParams* Record() const;
    IMapView* mView = nullptr;
    WeakRef<MetaObjectController> mShown;
    Ref<MapLabel> mLabel;
    Ref<MapSoundLoop> mLoop;
    // How far the object is drawn from its real position, so that it doesn't cover others. `mDisplayOffset` changes
    // smoothly until it is the same as `mDisplayOffsetGoal`.
    Vector2 mDisplayOffset{}, mDisplayOffsetGoal{};
    double mNextShot = 0;  // when the next hit is shown while the object fights, in seconds
    Ref<MapRing> mRing;
    std::vector<FxHandle> mEffects;  // one effect for each of the `FxPlacements` in the settings of the object's look
    bool mIsPointedAt = false;
    // The size of the unscaled picture, and the point of the picture that is drawn at the object's position.
    Vector2 mPictureSize{1, 1}, mPictureSpot{0.5f, 0.5f};
};

}  // namespace qd
