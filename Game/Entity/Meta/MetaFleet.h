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
    bool HasDisplay() const override { return true; }  // a map is there before the last ship on it
    // Where its way ends. Whoever it flies to may stand beside their place, where another thing is.
    Vector2 SeenEnd() const;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    std::string Name() const override;
    std::string SecondLine() const override;
    std::string_view SoundOfChoice() const override { return SoundOfWarship(); }
    std::string_view Sign() const override;
    Stance GetStance() const override;
    float RingLight() const override;  // by the selected fleet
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
    bool IsAtMarket() const;      // it hangs there, and a tap on it is the market's
    bool TakesNextOrder() const;  // it is the player's selected one
    WeakRef<MetaFleetController> mFleet;
    WeakRef<const ProxyFleet> mOwn;  // known together with its number
    Ref<FleetSigns> mSigns;
    Ref<MapWay> mWay;  // made when it first flies and that is shown
    Ref<MapChip> mTime;
    Ref<MapChip> mNumber;      // of the player's own, as on its tab; made once the base tells of it
    Ref<MapCorners> mCorners;  // made when it is first selected for orders
    Ref<GfxShape> mRange;      // within it there is no jump; made for a fleet that can
    float mRangeLight = 0;     // 0 to 1
};

}  // namespace qd
