#include "Game/UIControllers/Campaigns/CampaignNews.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

CampaignNews::CampaignNews(BaseController& base) {
    base.OnTLCStateChanged.Add<&CampaignNews::ResponseOnState>(this);
    base.OnTLCResult.Add<&CampaignNews::ResponseOnResult>(this);
}

void CampaignNews::ResponseOnState(TLCEventController& campaign) {
    if (!mHasTold && campaign.IsListed() && !campaign.IsAnnouncementRead())
        DialogScheduler::Schedule(
            {.Id = "campaign", .What = DialogScheduler::Kind::NEWS, .Open = Call::Make<&CampaignNews::Announce>(this)});
}

void CampaignNews::Announce() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive)
        mHasTold |= UIManager::Inst().QueueDialog(New<CampaignAnnouncementInitData>());
}

void CampaignNews::ResponseOnResult(TLCRunthroughController& run) {
    // Each run (a timed attempt) is announced, so its id is a part of this id.
    DialogScheduler::Schedule({.Id = "campaignResult" + run.Id(),
        .What = DialogScheduler::Kind::RESULT,
        .Open = Call::Make<&TLCRunthroughController::ShowResult>(&run)});
}

}  // namespace qd
