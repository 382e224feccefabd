#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

// An outpost on a map, over which alliances fight. The longer an alliance holds the outpost, the more solar shards it
// gets. An alliance that has just lost the outpost can recapture it for a while. In the end, the outpost collapses.
class MiningOutpostController : public MetaObjectController {
public:
    enum MiningOutpostState { UNSTABLE = -1, COLLAPSED, COLLAPSING };  // the server may also send other numbers

    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    std::string GetContextMenuTag() const override { return "MiningOutpost"; }
    Text GetCurrentContextMenuState() const override;
    bool UsePVPGatingRules() const override { return true; }
    int CurrentState() const { return mCurrentState.Get(); }
    bool IsLost() const;  // the player's alliance has lost the outpost, and can't recapture it any more
    const Countdown& CollapsingTimer() const { return mCollapse; }
    bool IsRecaptureOpen() const;  // the player's alliance can recapture the outpost now

    Event<> OnMiningOutpostCollapsing, OnMiningOutpostCollapsed, OnMiningOutpostRecaptureWindow,
        OnMiningOutpostRecatureExpired, OnMiningOutpostBanked, OnMiningOutpostStateChanged;
private:
    struct Yield;  // the multiplier for the outpost's solar shards, and the time until this multiplier rises
    static const LineTable<MiningOutpostController> LINES;
    void ResponseOnConstAttr(
        LineSubject, SkippedToken, SkippedToken, std::optional<int> level, std::optional<Text> fleetTemplate);
    void ResponseOnMiningOutpostState(LineSubject, int state, float completed, int duration);
    void ResponseOnMiningOupostOwner(LineSubject, AllianceInfo owner, Text yield, AllianceInfo previous,
        Text previousYield, float completed, int duration);
    void ResponseOnMiningOutpostSolarShards(LineSubject, int value, float completed, int duration, int base);
    void ResponseOnMiningOutpostMonitors(Tokens line);
    void OnCollapsed() { OnMiningOutpostCollapsed.Raise(); }
    void OnBanked();
    void ShowRecapture();
    void OnMiningOutpostRecaptureWindowExpired();
    void WriteAlliance(Text key, const AllianceInfo& alliance) const;
    void WriteName() const;
    void ShowBattle(Text state) { Node().SetItem("battle.state", state); }

    Mirrored<int> mCurrentState{*this, "currentState", UNSTABLE};
    Mirrored<bool> mIsRecaptureState{*this, "recaptureState"};
    Countdown mCollapse{*this, "stateTimer"}, mRecapture{*this, "recaptureTimer"},
        mBanking{*this, "solarShardCountdown"}, mMultiplier{*this, "solarShardMultiplierCountdown"};
    std::string mFleetTemplate, mRecapturer;  // `mRecapturer`: the id of the alliance that can recapture the outpost
};

}  // namespace qd
