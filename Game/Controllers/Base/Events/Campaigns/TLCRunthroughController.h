#pragma once
#include "Game/Controllers/Base/Events/Campaigns/ICustomCombatSupplier.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

class CommonView;

// The run of a campaign that the player plays: its time, its battles, and how the last one went. That is shown once the
// player is back in the base and nothing covers it. Main thread.
class TLCRunthroughController : public TimedEncounter, public ICustomCombatSupplier {
    using Text = std::string_view;
public:
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    bool IsRunning() const { return Node().GetValueOrElse("isRunning", 0) > 0; }
    std::string CampaignId() const { return Node().GetValueOrElse("tlcEvent.Id", "0"); }
    std::string ActiveBattleAddress() const override { return Node().GetValueOrElse("battleAddress", ""); }
    bool HasPendingBattleResult() const { return mHasPendingBattleResult; }
    void SetHasPendingBattleResult(bool isPending) { mHasPendingBattleResult = isPending; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<TLCRunthroughController>();
    static const LineTable<TLCRunthroughController> EVENTS;
    static const PropertyTable<TLCRunthroughController> PROPERTIES;
    void ResponseOnBattle(LineSubject, Text address);
    void ResponseOnResult(LineSubject);
    void ForgetShips(LineSubject) { Node().ClearData("previousShips"); }
    void ForgetRewards(LineSubject) { Node().ClearData("previousRewards"); }
    void ResponseOnTime(int secondsLeft);
    void OnTimeOver();
    void ResponseOnTarget(int index);
    void ResponseOnCampaign();
    bool SetTargetIndex(int index) const;  // false: the campaign isn't known yet
    void HandleOnViewSwitchComplete(CommonView& view);
    void HandleOnDialogLoaded(Text tag);
    void ShowResult();
    Countdown mTimer{*this, "runthroughTimer"};
    bool mHasPendingBattleResult = false;
    int mPendingTargetIndex = -1;
};

}  // namespace qd
