#pragma once
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Controllers/Meta/Fleets/FleetOrderTracker.h"
#include "Game/Utils/Stats/FleetForce.h"

namespace qd {

class FleetManager;
class FleetOnMap;
class MetaObjectController;
class PlanetAsteroidController;
enum class PeaceState;

// One of the player's fleets as tabs, menus and dialogs show it, in the base or on a map. Its node is
// "instances.fleet.ID". This node contains what the base knows about the fleet. While the fleet is on a map, the node
// also contains what the map knows about it. Main thread; any event handler may dispose the fleet.
class ProxyFleet : public ObjectController {
    using Text = std::string_view;
public:
    static constexpr int VOICE_ACTORS = 6, FLAGSHIP_VOICE_ACTOR_INDEX = 14;

    ProxyFleet();
    ~ProxyFleet() override;
    void Init() override;  // finds the base's object for this fleet, which has the same id
    void Dispose() override;
    FleetManager* Manager() const;
    BaseFleetController* BaseFleet() const { return mBaseFleet.Hold().Get(); }
    // The fleet's object on its map. Null while the fleet is in the base, or if the map hasn't sent the fleet yet.
    MetaFleetController* MetaFleet() const;
    void SetMetaFleet(MetaFleetController* there);  // only for `FleetMapConnections`

    // ---- State ----

    // A word that says what the fleet is doing, such as "docked", "repairing" or "battle".
    std::string GetSimpleState() const;
    std::string GetContextMenuTag() const override { return "PlayerFleet"; }
    Text GetCurrentContextMenuState() const override;
    bool IsAvailableForInteraction() const;
    int MapID() const { return mBaseFleet ? mBaseFleet->MetaId() : 0; }
    int Level() const { return mBaseFleet ? mBaseFleet->Level() : 0; }
    bool HasDreadnought() const { return mBaseFleet && mBaseFleet->Node().GetValueOrElse("hasDreadnought", 0) == 1; }
    bool HasAllianceFlagship() const {
        return mBaseFleet && mBaseFleet->Node().GetValueOrElse("flagshipTypeRedirect.isAllianceFlagship", 0) != 0;
    }
    FleetForce Force() const;           // the strength of the ships that can fight now
    FleetForce UndamagedForce() const;  // the fleet's strength if all its ships were repaired
    // The fleet's speed on maps, which is the speed of its slowest ship. 0: the fleet has no ships.
    int SlowestSpeed() const;
    Text GetSizeCategory() const;
    int VoiceActor() const { return mVoiceActorIndex; }
    void Say(Text bank) const;  // plays a line of the fleet's voice; `bank` is the name of its sounds
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- Orders; only `FleetOrder` should call these ----

    // Sends the fleet out of the base. If the fleet has already left, it gets the order when it appears on a map.
    bool Launch(const FleetOrder& order);
    // Whether the fleet was ordered to leave the base, and the server hasn't answered yet.
    bool IsLeaving() const { return mLaunch->IsWaiting() || mIsSentToCampaign; }
    // Call it when the order to join a campaign is sent, and again when it is answered.
    void NoteSentToCampaign(bool isUnderWay);
    bool IsOut() const { return MetaFleet() || IsLeaving() || (mBaseFleet && !mBaseFleet->IsDocked()); }
    bool CallBack();  // asks the base to call the fleet back from any map
    void NoteOrder(const FleetOrder& order);
    FleetOrderTracker& OrderTracker() { return *mOrderTracker; }
    bool AwaitsAnswer() const { return mOrderTracker->IsAwaited(); }
    // Whether the fleet was called back, or flies to its base by itself.
    bool IsGoingHome() const;
    // Whether the fleet was sent to attack the target, and since then has neither begun to fight nor got another order.
    bool IsOnItsWayTo(const MetaObjectController& target) const;
    bool WasSentTo(const PlanetAsteroidController& field) const;  // false once the fleet has another order
    bool WasSentTo(int mapId) const;  // whether the last order was to fly to this map, from the star chart
    bool IsIdle() const;
    bool IsDigging() const;  // the fleet digs at an asteroid field, or flies to one

    // ---- Activity ----

    bool FleetInCombat() const { return mIsFighting; }
    void SetFighting(bool isFighting);
    // When the fleet's last fight began; 0: it hasn't fought yet.
    double LastBattleAt() const { return mLastBattleAt; }
    PeaceState FleetPeaceState() const { return mPeaceState; }
    void SetPeaceState(PeaceState state, float delay = 0);  // `state` begins after `delay` seconds
    int GetWarpDest() const { return mWarpDest; }           // the map to which the fleet is about to warp; 0: none
    void SetWarpDest(int mapId);
    // 0: no escort. 1: the fleet has asked to escort another one. 3: the fleet escorts another one, or is escorted
    // itself.
    int EscortState() const { return Node().GetValueOrElse("escort.state", 0); }
    bool IsEscortTarget() const { return Node().GetValueOrElse("escort.isTarget", 0) == 1; }

    Event<ProxyFleet&> OnMetaId;               // the fleet has arrived on another map or in the base
    Event<ProxyFleet&> OnMetaFleetChanged;     // the fleet's object on a map was created or removed
    Event<ProxyFleet&, bool> OnMetaFleetWarp;  // true: the fleet is about to warp
    Event<bool> OnFleetInCombatChanged;

private:
    void ResponseOnMetaId(int mapId);
    void ResponseOnBaseProperty(Text name, const Value& value);
    void ChooseVoiceActor(bool hasAllianceFlagship);
    void ShowBaseState();
    void AwaitLaunch(const FleetOrder& order);
    void OnDenied(std::string_view target, std::string_view reason);
    void ShowLeaving();
    void OnLaunchEnded();
    void ForgetMap();
    bool WasTold(const FleetOrder& order) const;
    WeakRef<BaseFleetController> mBaseFleet;
    Ref<FleetOnMap> mOnMap;
    std::optional<FleetOrder> mHeldOrder;  // an order that the fleet gets when it appears on a map
    // When the fleet was called back. No value if the fleet has got another order since then, or is in the base.
    std::optional<double> mCalledBackAt;
    Countdown mPeaceChange{*this};
    PeaceState mPeaceState{};
    double mLastBattleAt = 0;
    bool mIsSentToCampaign = false;
    const Ref<PendingOrder> mLaunch = New<PendingOrder>();
    const Ref<FleetOrderTracker> mOrderTracker = New<FleetOrderTracker>(*this);
    int mVoiceActorIndex = 0, mWarpDest = 0;
    bool mInCustomCombat = false, mIsFighting = false;
};

}  // namespace qd
