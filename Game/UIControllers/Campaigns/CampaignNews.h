#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class TLCEventController;
class TLCRunthroughController;

// Shows new campaigns once a session, and the result of each battle for a campaign.
class CampaignNews : public Disposable {
public:
    explicit CampaignNews(BaseController& base);
private:
    void ResponseOnState(TLCEventController& campaign);
    void ResponseOnResult(TLCRunthroughController& run);
    void Announce();
    bool mHasTold = false;
};

}  // namespace qd
