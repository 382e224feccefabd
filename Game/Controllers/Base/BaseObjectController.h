#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Platform/Math/Vector.h"

namespace qd {

class BaseController;
class BaseGatewayConnection;

// Mirrors one object of the player's base at "instances.base.ID"; kinds without a class of their own are plain ones.
class BaseObjectController : public ObjectController {
public:
    static constexpr std::string_view OBJECT_TALLY_PATH = "/objectCount";

    // Binds it to its node. Subclasses run this first, then write what a new object has.
    virtual void Init(BaseController& controller, std::string_view contextPath, bool isPlacement);
    void Dispose() override;

    BaseController* Controller() const { return mController.Hold().Get(); }
    BaseGatewayConnection* Comms() const;               // none once the session has ended
    virtual bool IsPlacement() const { return mIsPlacement; }           // announced, and not confirmed by the server yet
    virtual void OnPlacementComplete() { mIsPlacement = false; }
    virtual void OnInitialBaseDataLoaded() {}           // the server has sent the whole base
    // "v,ID,EVENT,...": true when it was taken.
    virtual bool DispatchEvent(Tokens /*line*/) { return false; }
    // The value is in the node already.
    virtual void OnBasePropertySet(std::string_view name, const Value& value) { OnBaseProperty.Raise(name, value); }

    Event<std::string_view, const Value&> OnBaseProperty;
private:
    void ChangeTally(int by);
    WeakRef<BaseController> mController;
    std::string mCountedTag;                            // empty while it isn't counted
    bool mIsPlacement = false;
};

// One that stands on the grid of the base.
class BaseGridPositionableController : public BaseObjectController {
public:
    bool Dispatch(Tokens line) override;
    int GridRot() const { return mGridRot; }            // index of its size in the definition
    void SetGridRot(int rotation);
    const Vector2& GridSize() const { return mGridSize; }               // in cells, turned already
    void SetGridSize(const Vector2& size);
    const Vector2& GridPos() const { return mGridPos; }
    void SetGridPos(const Vector2& position);

    // Kept for its picture while the player drags it.
    bool IsRevertingLocation = false, IsInOriginalOrientation = true;

    Event<const Vector2&> OnPositionUpdated, OnGridSizeUpdated;
    Event<int> OnRotationUpdated;
private:
    void ResponseOnInstanceMoved(LineSubject, int x, int y) { SetGridPos({x, y}); }
    static const LineTable<BaseGridPositionableController> LINES;
    int mGridRot = 0;
    Vector2 mGridSize{0}, mGridPos{0};
};

// What the player has of one resource. Its definition leads here, so a text that is bound to the definition finds the amount.
class BaseResourceController : public BaseObjectController {
public:
    static constexpr std::string_view STATIC_RESOURCE_PATH = "static.resource", STATIC_RESOURCE_REDIRECT = ">!/static.resource";
    void Init(BaseController& controller, std::string_view contextPath, bool isPlacement) override;
    void Dispose() override;
};

}  // namespace qd
