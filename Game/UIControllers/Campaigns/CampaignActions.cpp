#include "Game/UIControllers/Campaigns/CampaignActions.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Patience.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Campaigns/CampaignSheet.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CampaignActions)

void CampaignActions::Take(TLCEventController& campaign) {
    using enum CampaignSheet::Step;
    const CampaignSheet::Step step = CampaignSheet::NextStep(campaign);
    const Ref<ProxyFleet> fleet = CampaignSheet::Fleet();
    const bool isForFleet = step == REPAIR || step == FINISH_REPAIR || step == LAUNCH;
    if (isForFleet && fleet->BaseFleet()) CampaignSheet::ChooseFleet(fleet->BaseFleet()->Id());  // whatever others do
    switch (step) {
        case WAIT: return;
        case SHOW_NEEDS: return campaign.DisplayRestrictionsPopup();
        case JOIN_BATTLE: return doors::Campaigns::JoinBattle(campaign.Run()->ActiveBattleAddress());
        case REPAIR: return void(MenuActionList::Run(*fleet, ContextButton::Repair));
        case FINISH_REPAIR: return void(MenuActionList::Run(*fleet, ContextButton::Instant));
        case LAUNCH:
            if (campaign.IsRunning()) Launch(campaign);
            else if (!mIsWaiting) Begin(campaign);
    }
}

void CampaignActions::Begin(TLCEventController& campaign) {
    mIsWaiting = Patience::Order(
        fmt::format("[/{}.tlcRunthrough.Id]", campaign.FullContextStr()), [&] { (void)campaign.OnStart(); },
        Call::Make<&CampaignActions::OnAnswered>(this, &campaign));
}

// A run that has begun is followed next.
void CampaignActions::OnAnswered(TLCEventController& campaign) {
    mIsWaiting = mIsWaiting && !campaign.IsDisposed() && campaign.Run();
    doors::RootView::Base()->NoteChange();
}

void CampaignActions::Follow(const TLCEventController& campaign) {
    if (mIsWaiting && campaign.Run()) Launch(campaign);
}

void CampaignActions::Launch(const TLCEventController& campaign) {
    mIsWaiting = false;
    const Ref<ProxyFleet> fleet = CampaignSheet::Fleet();
    if (fleet && FleetLaunch::LaunchFleetForTLC(fleet->BaseFleet(), campaign.Run()->Id())) OnLaunched.Raise();
}

}  // namespace qd
