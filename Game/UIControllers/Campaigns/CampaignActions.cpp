#include "Game/UIControllers/Campaigns/CampaignActions.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Campaigns/CampaignDialogData.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Lib/Core/SessionValue.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CampaignActions)

static bool SendFleet(
    const BaseFleetController* fleet, TLCRunthroughController& run, const OpenDialogsSnapshot& dialogs) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const Ref<ProxyFleet> proxy = fleets && fleet ? fleets->GetFleetFromBaseId(fleet->Id()) : nullptr;
    const bool isSent = proxy
        && PendingOrder::Send(
            fmt::format("[/{}.battleAddress]", run.FullContextStr()),
            [&] { (void)FleetLaunch::LaunchFleetForTLC(fleet, run.Id()); },
            Call::Make<&ProxyFleet::NoteSentToCampaign>(proxy.Get(), false));
    if (isSent) proxy->NoteSentToCampaign(true), run.NoteOrder(dialogs);
    return isSent;
}

// The player attacks each base of a campaign in a run, which has a time limit. This class waits until the server has
// begun a run, and then sends the fleet.
class DelayedLaunch : public Disposable {
public:
    DelayedLaunch(TLCEventController& campaign, std::string fleetId)
        : mCampaign(&campaign), mFleetId(std::move(fleetId)) {
        mDialogs.Take();
    }
    bool IsFor(const TLCEventController& campaign) const { return mCampaign.Hold().Get() == &campaign; }

    void OnAnswered() {
        const Ref<TLCEventController> campaign = std::exchange(mCampaign, nullptr).Hold();
        const Ref<BaseController> base = doors::RootView::Base();
        if (!base || !campaign || campaign->IsDisposed()) return;
        const auto* fleet = base->FindObj<BaseFleetController>(mFleetId);
        if (campaign->Run() && SendFleet(fleet, *campaign->Run(), mDialogs)) CampaignActions::OnLaunched.Raise();
        base->NoteChange();
    }

private:
    WeakRef<TLCEventController> mCampaign;
    const std::string mFleetId;
    OpenDialogsSnapshot mDialogs;
};

static SessionValue<WeakRef<DelayedLaunch>> sDelayedLaunch;

bool CampaignActions::IsWaiting(const TLCEventController& campaign) {
    return *sDelayedLaunch && (*sDelayedLaunch)->IsFor(campaign);
}

void CampaignActions::DoNextStep(TLCEventController& campaign) {
    using enum CampaignDialogData::Step;
    const CampaignDialogData::Step step = CampaignDialogData::NextStep(campaign);
    const Ref<ProxyFleet> fleet = CampaignDialogData::Fleet();
    const bool isForFleet = step == REPAIR || step == FINISH_REPAIR || step == LAUNCH;
    // Keeps this fleet selected. Otherwise the dialog might change to another fleet that gets ready first.
    if (isForFleet && fleet->BaseFleet()) CampaignDialogData::ChooseFleet(fleet->BaseFleet()->Id());
    switch (step) {
        case WAIT: return;
        case SHOW_NEEDS: return campaign.DisplayRestrictionsPopup();
        case JOIN_BATTLE:
            return doors::Campaigns::JoinBattle(campaign.Run()->ActiveBattleAddress(), campaign.Run()->FleetId());
        case REPAIR: return void(MenuActionList::Run(*fleet, ContextButton::Repair));
        case FINISH_REPAIR:
            return FinishWorkIn(BaseNames::BUILD_QUEUE_REPAIR, nullptr, "repairfleet_campaign", PriceOnButton::NO);
        case LAUNCH: Launch(campaign, *fleet->BaseFleet());
    }
}

// If the player isn't in a run (a timed attempt), this begins one, and `DelayedLaunch` sends the fleet afterwards.
void CampaignActions::Launch(TLCEventController& campaign, const BaseFleetController& fleet) {
    if (campaign.IsRunning()) {
        OpenDialogsSnapshot dialogs;
        dialogs.Take();
        if (SendFleet(&fleet, *campaign.Run(), dialogs)) OnLaunched.Raise();
    } else if (!IsWaiting(campaign)) {
        const auto launch = New<DelayedLaunch>(campaign, fleet.Id());
        const bool isSent = PendingOrder::Send(
            fmt::format("[/{}.tlcRunthrough.Id]", campaign.FullContextStr()), [&] { (void)campaign.OnStart(); },
            Call::Make<&DelayedLaunch::OnAnswered>(launch.Get()));
        if (isSent) *sDelayedLaunch = launch;
    }
}

}  // namespace qd
