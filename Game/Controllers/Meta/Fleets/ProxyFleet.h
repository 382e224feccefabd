#pragma once
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Controllers/Meta/Fleets/FleetAnswer.h"
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Utils/Stats/FleetForce.h"

namespace qd {

class FleetManager;
class FleetOnMap;
class MetaObjectController;
class PlanetAsteroidController;
enum class PeaceState;

// One of the player's fleets, at home and on maps, as tabs, menus and dialogs see it. Its node, "instances.fleet.ID",
// has all that the base knows of the fleet, and what its map tells while it is out. Main thread; any event may dispose
// it.
class ProxyFleet : public ObjectController {
    using Text = std::string_view;
public:
    static constexpr int VOICE_ACTORS = 6, FLAGSHIP_VOICE_ACTOR_INDEX = 14;

    ProxyFleet();
    ~ProxyFleet() override;
    void Init() override;  // it has the id of its fleet in the base
    void Dispose() override;
    FleetManager* Manager() const;
    BaseFleetController* BaseFleet() const { return mBaseFleet.Hold().Get(); }
    // its object on the map where it is; null at home, and until that map has told of it
    MetaFleetController* MetaFleet() const;
    void SetMetaFleet(MetaFleetController* there);  // called by `FleetMaps`

    // ---- State ----

    // "docked", "dockedanddestroyed", "repairing", "empty" or "battle_sp" at home; "normal", "destroyed" or "battle"
    // while it is out; "unavailable" while somebody attacks the base.
    std::string GetSimpleState() const;
    std::string GetContextMenuTag() const override { return "PlayerFleet"; }
    Text GetCurrentContextMenuState() const override;
    bool IsAvailableForInteraction() const;  // it can take orders now
    int MapID() const { return mBaseFleet ? mBaseFleet->MetaId() : 0; }
    int Level() const { return mBaseFleet ? mBaseFleet->Level() : 0; }
    bool HasDreadnought() const { return mBaseFleet && mBaseFleet->Node().GetValueOrElse("hasDreadnought", 0) == 1; }
    bool HasAllianceFlagship() const {
        return mBaseFleet && mBaseFleet->Node().GetValueOrElse("flagshipTypeRedirect.isAllianceFlagship", 0) != 0;
    }
    FleetForce Force() const;       // of the ships that can fight
    FleetForce WholeForce() const;  // the same once they are repaired
    // that of its slowest ship, which is the fleet's speed on maps; 0 without ships
    int SlowestSpeed() const;
    Text GetSizeCategory() const;
    int VoiceActor() const { return mVoiceActorIndex; }
    void Say(Text bank) const;  // a line of its voice
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- Orders: `FleetOrder` gives them ----

    // Sends the fleet out of the base. If it has just left, the order is held until its map tells of it.
    bool Launch(const FleetOrder& order);
    // Whether it was told to leave the base, and the server hasn't answered yet.
    bool IsLeaving() const { return mLaunch->IsWaiting() || mIsSentToCampaign; }
    void NoteSentToCampaign(bool isUnderWay);  // called by whoever has sent that order and awaits its answer
    bool IsOut() const { return MetaFleet() || IsLeaving() || (mBaseFleet && !mBaseFleet->IsDocked()); }
    bool CallBack();                          // asks the base to call the fleet back, wherever it is
    void NoteOrder(const FleetOrder& order);  // called when the fleet was given an order
    FleetAnswer& Answer() { return *mAnswer; }
    bool AwaitsAnswer() const { return mAnswer->IsAwaited(); }  // its map hasn't answered the last order yet
    // Whether it was called back, or flies to its base by itself.
    bool IsGoingHome() const;
    // Whether it was sent to attack the target, and neither fights nor does something else since then.
    bool IsOnItsWayTo(const MetaObjectController& target) const;
    bool WasSentTo(const PlanetAsteroidController& field) const;  // and has got no other order since then
    bool WasSentTo(int mapId) const;                              // the same for an order from the star chart
    bool IsIdle() const;                                          // it is on a map and has nothing to do
    bool IsDigging() const;  // it digs at an asteroid field, or is on its way to one

    // ---- What it does ----

    bool FleetInCombat() const { return mIsFighting; }
    void SetFighting(bool isFighting);
    double LastBattleAt() const { return mLastBattleAt; }  // when its last battle began; 0 before the first
    PeaceState FleetPeaceState() const { return mPeaceState; }
    void SetPeaceState(PeaceState state, float delay = 0);  // `delay` is in seconds
    int GetWarpDest() const { return mWarpDest; }           // the map to which it is about to warp; 0 without one
    void SetWarpDest(int mapId);
    // 3: it escorts another one, or is escorted
    int EscortState() const { return Node().GetValueOrElse("escort.state", 0); }
    bool IsEscortTarget() const { return Node().GetValueOrElse("escort.isTarget", 0) == 1; }

    Event<ProxyFleet&> OnMetaId;               // it is on another map, or at home
    Event<ProxyFleet&> OnMetaFleetChanged;     // its object on a map has come or gone
    Event<ProxyFleet&, bool> OnMetaFleetWarp;  // it is about to warp, or no longer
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
    std::optional<FleetOrder> mHeldOrder;  // given to the fleet once a map tells of it
    std::optional<double> mCalledBackAt;   // when it was called back; empty after another order, and at home
    Countdown mPeaceChange{*this};
    PeaceState mPeaceState{};
    double mLastBattleAt = 0;
    bool mIsSentToCampaign = false;
    const Ref<PendingOrder> mLaunch = New<PendingOrder>();
    const Ref<FleetAnswer> mAnswer = New<FleetAnswer>(*this);
    int mVoiceActorIndex = 0, mWarpDest = 0;
    bool mInCustomCombat = false, mIsFighting = false;
};

}  // namespace qd
