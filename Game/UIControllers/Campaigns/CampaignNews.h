#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class TLCEventController;
class TLCRunthroughController;

// Tells, in a quiet moment, of new campaigns, once a session, and of how a campaign's battle went.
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
