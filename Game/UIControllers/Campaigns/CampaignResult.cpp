#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Campaigns/CampaignActions.h"
#include "Game/UIControllers/Campaigns/CampaignDialogData.h"
#include "Game/UIControllers/Campaigns/CampaignPopups.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// The result of a battle for a campaign, its rewards and the next step. If the dialog closes without a press by the
// player, it opens again.
class TLCBattleResultDialogController : public DialogController {
    DESCRIBED(TLCBattleResultDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<CampaignActions>, m_Actions);
    METHOD(OnContinueButtonPressed);
    METHOD(OnMissionHUBButtonPressed);
    METHOD(OnFleetClick);
    METHOD(OnPrizesClick);
    METHOD(OnDoneClick);
    DESCRIBED_END
public:
    static bool CanOpen(TLCBattleResultDialogInitData& record) { return Find(record.RunthroughId); }
    void InitDialog(TLCBattleResultDialogInitData& record);
    void Close() override;

    void BackButtonClose() override {
        SendReadToServer();
        DialogController::BackButtonClose();
    }

    void CloseAll() override {
        SendReadToServer();
        DialogController::CloseAll();
    }

    void OnDoneClick() { BackButtonClose(); }

    void OnFleetClick() { OpenDialog<TLCFleetPickerInitData>(); }

    void OnPrizesClick() {
        if (const Ref<TLCEventController> campaign = Campaign())
            campaign->DisplayPrizeInfoPopup(TLCEventController::Prizes::OF_ALL_RUNS);
    }

    void OnContinueButtonPressed() {
        SendReadToServer();
        if (const Ref<TLCEventController> campaign = Campaign()) m_Actions->DoNextStep(*campaign);
        mHasChanged = true;
    }

    void OnMissionHUBButtonPressed() {
        const Ref<TLCEventController> campaign = Campaign();
        SendReadToServer();
        Close();
        if (campaign) OpenDialog<CampaignsInitData>(campaign->Id());
    }
protected:
    void OnFrame() override;
private:
    static TLCRunthroughController* Find(std::string_view id) { return FindInBase<TLCRunthroughController>(id); }

    // Null if the campaign has ended. The rewards of the battle are still shown then.
    Ref<TLCEventController> Campaign() const {
        Ref<TLCEventController> campaign = mCampaign.Hold();
        return campaign && !campaign->IsDisposed() ? campaign : nullptr;
    }

    void ShowAgain() { mHasChanged = true; }
    void ShowRewards() const;
    void SendReadToServer();
    WeakRef<TLCRunthroughController> mCurrentRunthroughController;
    WeakRef<TLCEventController> mCampaign;
    bool mHasSentReadToServer = false, mHasChanged = true;
};
DESCRIBE(TLCBattleResultDialogController)

void TLCBattleResultDialogController::InitDialog(TLCBattleResultDialogInitData& record) {
    TLCRunthroughController* run = Find(record.RunthroughId);
    if (!run) return Close();
    mCurrentRunthroughController = run;
    mCampaign = run->Controller()->FindObj<TLCEventController>(run->CampaignId());
    Object().Get<ContextPathComponent>()->SetPath(run->Path());
    run->OnDisposed.Add<&TLCBattleResultDialogController::Close>(this);
    run->OnTimeIsOver.Add<&TLCBattleResultDialogController::Close>(this);
    run->Controller()->OnTLCStateChanged.Add<&TLCBattleResultDialogController::ShowAgain>(this);
    doors::RootView::OnBaseChanged.Add<&TLCBattleResultDialogController::ShowAgain>(this);
    CampaignDialogData::OnFleetChosen.Add<&TLCBattleResultDialogController::ShowAgain>(this);
    CampaignActions::OnLaunched.Add<&TLCBattleResultDialogController::Close>(this);
    CampaignDialogData::ChooseFleet(run->FleetId());
    ShowRewards();
    if (const Ref<TLCEventController> campaign = Campaign())
        CampaignDialogData::Write(*campaign, CampaignActions::IsWaiting(*campaign));
    run->Node().SetItem("hasWon", run->HasWon() ? 1 : 0);
    // "isLit" says whether the player has beaten all enemies of the base in one run. Most servers don't send it. In
    // that case it is true if the run has ended with a victory and there is no next enemy.
    const int beaten = run->Node().GetValueOrElse("previousTargetIndex", 0);
    const bool isLit = run->HasWon() && !run->IsRunning() && run->Node().GetValueOrElse("targetIndex", 0) <= beaten;
    run->Node().SetItem("hasLit", run->Node().GetValueOrElse("isLit", isLit ? 1 : 0));
    AudioEngine::PlayBank(run->HasWon() ? "uibattleslapvictory" : "uibattleslapdefeat");
}

// The whole blueprint is shown instead of its pieces if the reward has completed it.
static bool IsWholeBlueprint(const Context& reward) {
    return reward.GetValueOrElse("type.tag", "") == "Blueprint" && BlueprintHelper::IsComplete(reward.At("type"));
}

void TLCBattleResultDialogController::ShowRewards() const {
    std::vector<CampaignDialogData::Item> rewards;
    const Context* won = mCurrentRunthroughController->Node().Exists("previousRewards");
    if (won)
        for (const std::string_view key : won->Keys())
            if (const Context* reward = won->Exists(key)) {
                const std::string type = reward->GetValueOrElse("type.type", "");
                if (IsWholeBlueprint(*reward))
                    rewards.push_back({type, 1, reward->Process("[/s.blueprint_is_complete]")});
                else rewards.push_back({type, reward->GetValueOrElse("quantity", 1)});
            }
    const std::string& battle = mCurrentRunthroughController->BattleId();
    if (!battle.empty())
        for (const auto& [name, count] : doors::Campaigns::PointsOf(battle)) rewards.push_back({{}, count, name});
    CampaignDialogData::WriteItems("rewards", rewards);
}

void TLCBattleResultDialogController::OnFrame() {
    const Ref<TLCEventController> campaign = Campaign();
    if (!campaign) return Context::Root().SetItem("dialog.campaign.canAct", 0);
    if (std::exchange(mHasChanged, false)) {
        CampaignDialogData::Write(*campaign, CampaignActions::IsWaiting(*campaign));
    } else if (TimeManager::TimeFifthSecondPassed)
        CampaignDialogData::WriteClock(*campaign, CampaignActions::IsWaiting(*campaign));
}

void TLCBattleResultDialogController::SendReadToServer() {
    const Ref<TLCRunthroughController> run = mCurrentRunthroughController.Hold();
    if (!run || run->IsDisposed() || !run->Comms() || std::exchange(mHasSentReadToServer, true)) return;
    const Ref<TLCEventController> campaign = Campaign();
    for (const char* what : {"run", "target"})  // removes the notices about this result
        HUDNotificationManager::EndNotices(
            campaign ? fmt::format("TLCReward_{}_{}", campaign->Id(), what) : "TLCCollapsedReward");
    if (run->IsRunning()) run->Comms()->TriggeredInstanceResultRead(run->Id());
    else run->Comms()->TriggeredInstanceCompleted(run->Id());
}

void TLCBattleResultDialogController::Close() {
    const Ref<TLCRunthroughController> run = mCurrentRunthroughController.Hold();
    if (run && !mHasSentReadToServer) run->SetHasPendingBattleResult(true);
    DialogController::Close();
}

static const RegisteredDialog CAMPAIGN_RESULTS[] = {
    {"TLCBattleResult", 50, 0, "UIAssets/Campaigns/ResultDialog.template",
        &RegisteredDialogs::Add<TLCBattleResultDialogController, TLCBattleResultDialogInitData>},
};
static const RegisteredDialogs CAMPAIGN_RESULT_LIST(CAMPAIGN_RESULTS);

}  // namespace qd
