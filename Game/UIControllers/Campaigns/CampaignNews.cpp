#include "Game/UIControllers/Campaigns/CampaignNews.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/Visitors.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

CampaignNews::CampaignNews(BaseController& base) { base.OnTLCStateChanged.Add<&CampaignNews::ResponseOnState>(this); }

void CampaignNews::ResponseOnState(TLCEventController& campaign) {
    if (mHasTold || !campaign.IsListed() || campaign.IsAnnouncementRead()) return;
    mHasTold = true;
    Visitors::Announce(
        {.Id = "campaign", .What = Visitors::Kind::OFFER, .Open = Call::Make<&CampaignNews::Announce>(this)});
}

void CampaignNews::Announce() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive) OpenDialog<TLCAnnouncementInitData>();
}

}  // namespace qd
