#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class TLCEventController;

// Tells of new campaigns, once a session and in a quiet moment.
class CampaignNews : public Disposable {
public:
    explicit CampaignNews(BaseController& base);
private:
    void ResponseOnState(TLCEventController& campaign);
    void Announce();
    bool mHasTold = false;
};

}  // namespace qd
