#include "Game/UIControllers/Campaigns/CampaignNews.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/QuietMomentProcess.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

CampaignNews::CampaignNews(BaseController& base) { base.OnTLCStateChanged.Add<&CampaignNews::ResponseOnState>(this); }

void CampaignNews::Dispose() {
    Scheduler::Inst().SafeUnregisterAndDispose(mQuietMoment);
    Disposable::Dispose();
}

void CampaignNews::ResponseOnState(TLCEventController& campaign) {
    if (mQuietMoment || !campaign.IsListed() || campaign.IsAnnouncementRead()) return;
    mQuietMoment = New<QuietMomentProcess>(Call::Make<&CampaignNews::Announce>(this));
    Scheduler::Inst().Register(mQuietMoment);
}

void CampaignNews::Announce() {
    if (doors::RootView::TutorialState() == TutorialStateType::Inactive) OpenDialog<TLCAnnouncementInitData>();
}

}  // namespace qd
