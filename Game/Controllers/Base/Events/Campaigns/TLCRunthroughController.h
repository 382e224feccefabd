#pragma once
#include "Game/Controllers/Base/Events/Campaigns/ICustomCombatSupplier.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Lib/Engine/UIManagement/DialogSnapshot.h"

namespace qd {

// The run of a campaign that the player plays: its time, its battles, and the result of the last one. The result is
// shown once the player is in the base, or when they open the list of campaigns. Main thread.
class TLCRunthroughController : public TimedEncounter, public ICustomCombatSupplier {
    using Text = std::string_view;
public:
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    bool IsRunning() const { return Node().GetValueOrElse("isRunning", 0) > 0; }
    std::string CampaignId() const { return Node().GetValueOrElse("tlcEvent.Id", "0"); }
    std::string FleetId() const { return Node().GetValueOrElse("currentFleet.Id", ""); }
    std::string ActiveBattleAddress() const override { return Node().GetValueOrElse("battleAddress", ""); }
    bool HasWon() const;  // whether the last battle was won
    // whether the dialog with this battle's result hasn't opened yet
    bool TellsOf(Text battleId) const {
        return mHasPendingBattleResult && (mBattleId.empty() || mBattleId == battleId);
    }
    const std::string& BattleId() const { return mBattleId; }  // the last battle; empty until the server has named it
    // Call it when the player has sent a fleet to the campaign from this device.
    void NoteOrder(const DialogSnapshot& dialogs) { mDialogsAtOrder = dialogs; }
    void SetHasPendingBattleResult(bool isPending) { mHasPendingBattleResult = isPending; }
    void ShowResult();  // shows the result of the last battle, unless the player has seen it
    Event<> OnTimeIsOver;
private:
    static constexpr Logger log = Log::GetLoggerForClass<TLCRunthroughController>();
    static const LineTable<TLCRunthroughController> EVENTS;
    static const PropertyTable<TLCRunthroughController> PROPERTIES;
    void ResponseOnBattle(LineSubject, Text address);
    void NoteBattle(Text address);
    void JoinAfterFight();
    void ResponseOnResult(LineSubject);
    void ForgetShips(LineSubject) { Node().ClearData("previousShips"); }
    void ForgetRewards(LineSubject) { Node().ClearData("previousRewards"); }
    void ResponseOnTime(int secondsLeft);
    void OnTimeOver();
    void ResponseOnRunning(int isRunning);
    std::string OverTag() const { return "campaignOver" + Id(); }
    void ShowTarget();
    void TellOfResult();
    void HandleOnDialogLoaded(Text tag);
    Countdown mTimer{*this, "runthroughTimer"};
    bool mHasPendingBattleResult = false, mIsTimed = false;
    std::string mBattleId;
    std::optional<DialogSnapshot> mDialogsAtOrder;
    bool mIsExpected = false;  // the player joins the run's battle after the fight in which they are now
};

}  // namespace qd
