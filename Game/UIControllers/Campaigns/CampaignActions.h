#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseFleetController;
class TLCEventController;

// Takes the next step of a campaign, whichever that is: a run that must begin first begins, and the fleet follows.
class CampaignActions : public ZelBehaviour {
    DESCRIBED(CampaignActions, ZelBehaviour)
    DESCRIBED_END
public:
    void Take(TLCEventController& campaign);
    static bool IsWaiting(const TLCEventController& campaign);  // for the run that the player has begun
    static inline Event<> OnLaunched;                           // a fleet, for any campaign
private:
    static void Launch(TLCEventController& campaign, const BaseFleetController& fleet);
};

}  // namespace qd
