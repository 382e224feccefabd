#pragma once
#include "Game/Entity/Meta/FleetSigns.h"
#include "Game/Entity/Meta/MetaShip.h"
#include "Game/Visual/MapChip.h"
#include "Game/Visual/MapCorners.h"
#include "Game/Visual/MapWay.h"

namespace qd {

class MetaFleetController;
class ProxyFleet;

// A fleet on a map, by its largest ship. The way of one that is the player's, or chosen, is shown with the time that it
// takes.
class MetaFleet : public MetaShip {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
    bool OnInputChanged(ACTION_TYPE action) override;
    bool MayStandAside() const override { return !IsAtMarket(); }
    bool MayBeSent() const;                            // it is the player's, and takes orders
    bool HasDisplay() const override { return true; }  // a map opens before all ships on it are loaded
    // Where its way ends. That is where its target is drawn, which may have moved aside to make room.
    Vector2 SeenEnd() const;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    std::string Name() const override;
    std::string SecondLine() const override;
    std::string_view SoundOfChoice() const override { return SoundOfWarship(); }
    std::string_view Sign() const override;
    Stance GetStance() const override;
    float RingLight() const override;  // depends on the level of the selected fleet
    bool HasRing() const override { return !IsLost(); }
    float RoomBelow() const override;
    MapLabel::Importance Importance() const override;
private:
    void RenderNumber(const Vector2& place);
    void RenderWay(const Vector2& place);
    void RenderCorners(const Vector2& place);
    void RenderJumpRange(const Vector2& place);
    void FollowReach();
    bool IsAfterPlayer() const;  // it flies to attack one of the player's
    Vector2 SeenMiddleOf(const Vector2& from, const Vector2& way) const;
    bool IsAtMarket() const;      // it is docked, and a tap on it is the market's
    bool TakesNextOrder() const;  // it is the player's selected one
    WeakRef<MetaFleetController> mFleet;
    WeakRef<const ProxyFleet> mOwn;  // known together with its number
    Ref<FleetSigns> mSigns;
    Ref<MapWay> mWay;  // made when it first flies and that is shown
    Ref<MapChip> mTime;
    Ref<MapChip> mNumber;      // of the player's own, as on its tab; made once the base tells of it
    Ref<MapCorners> mCorners;  // made when it is first selected for orders
    Ref<GfxShape> mRange;      // of the shortest jump; made when a fleet that can jump is selected
    float mRangeLight = 0;     // 0 to 1
};

}  // namespace qd
