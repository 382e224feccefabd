#pragma once
#include "Game/Entity/Meta/FleetEffects.h"
#include "Game/Entity/Meta/MetaShip.h"
#include "Game/Visual/MapChip.h"
#include "Game/Visual/MapRoute.h"
#include "Game/Visual/SelectionCorners.h"

namespace qd {

class MetaFleetController;
class ProxyFleet;

// A fleet on a map, shown as its largest ship. If the fleet is the player's own or is selected, a line leads to its
// goal, and a label shows the time until it arrives.
class MetaFleet : public MetaShip {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
    bool OnInputChanged(ACTION_TYPE action) override;
    bool MayBeMovedAside() const override { return !IsAtMarket(); }
    bool TakesOrders() const;
    bool HasDisplay() const override { return true; }  // so that the map opens before the fleet's ship is loaded
    // Where the line to the fleet's goal ends. This is where the goal is drawn, which may be beside its real position.
    Vector2 ShownDestination() const;
protected:
    void SetController(ObjectController* controller) override;
    void RegisterForControllerEvents() override;
    std::string Name() const override;
    std::string SecondLine() const override;
    std::string_view SelectionSound() const override { return SoundOfWarship(); }
    std::string_view Sign() const override;
    Stance GetStance() const override;
    float RingBrightness() const override;
    bool HasRing() const override { return !IsLost(); }
    float GapAboveName() const override;
    MapLabel::Importance Importance() const override;
private:
    void RenderNumber(const Vector2& place);
    void RenderRoute(const Vector2& place);
    void RenderCorners(const Vector2& place);
    void RenderJumpRange(const Vector2& place);
    void UpdateSelectable();
    bool ChasesPlayer() const;
    Vector2 MiddleOfVisibleRoute(const Vector2& from, const Vector2& way) const;
    bool IsAtMarket() const;      // whether it is docked; a tap on it then counts as a tap on the market
    bool TakesNextOrder() const;  // whether the player's next order goes to this fleet
    WeakRef<MetaFleetController> mFleet;
    // what the server of the player's base knows about this fleet; null for fleets of others
    WeakRef<const ProxyFleet> mOwn;
    Ref<FleetEffects> mFleetEffects;
    Ref<MapRoute> mRoute;
    Ref<MapChip> mTime;
    Ref<MapChip> mNumber;  // the fleet's number, which is also on its tab; null for fleets of other players
    Ref<SelectionCorners> mCorners;
    // a ring that shows how far a jump must lead at least; null until a fleet that can jump is selected
    Ref<GfxShape> mRange;
    float mRangeLight = 0;  // how bright `mRange` is, from 0 to 1
};

}  // namespace qd
