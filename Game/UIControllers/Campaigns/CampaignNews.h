#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class QuietMomentProcess;
class TLCEventController;

// Tells of new campaigns, once a session and in a quiet moment.
class CampaignNews : public Disposable {
public:
    explicit CampaignNews(BaseController& base);
    void Dispose() override;
private:
    void ResponseOnState(TLCEventController& campaign);
    void Announce();
    Ref<QuietMomentProcess> mQuietMoment;
};

}  // namespace qd
