#pragma once
#include "Game/Controllers/Base/Events/Campaigns/ICustomCombatSupplier.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Lib/Engine/UIManagement/OpenDialogsSnapshot.h"

namespace qd {

// The current run of a campaign: its time, its battles and the last battle's result. Main thread.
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
    // True until the dialog with this battle's result opens.
    bool AwaitsResultOf(Text battleId) const {
        return mHasPendingBattleResult && (mBattleId.empty() || mBattleId == battleId);
    }
    // the last battle; empty until the server has sent its id
    const std::string& BattleId() const { return mBattleId; }
    // Call it when the player sends a fleet to the campaign from this device. `dialogs` are the dialogs that are open
    // at that moment. The client shows the battle at once, unless the player has opened a large dialog since then.
    void NoteOrder(const OpenDialogsSnapshot& dialogs) { mDialogsAtOrder = dialogs; }
    void SetHasPendingBattleResult(bool isPending) { mHasPendingBattleResult = isPending; }
    void ShowResult();  // shows the last battle's result, unless the player has seen it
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
    std::optional<OpenDialogsSnapshot> mDialogsAtOrder;
    bool mHasBattleToShow = false;  // the player is in another battle, and joins the run's battle after it
};

}  // namespace qd
