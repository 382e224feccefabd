#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseFleetController;
class TLCEventController;

// Does the next step of a campaign. A fleet can only be sent into a run, so if none has begun, it is begun first.
class CampaignActions : public ZelBehaviour {
    DESCRIBED(CampaignActions, ZelBehaviour)
    DESCRIBED_END
public:
    void Take(TLCEventController& campaign);
    // the player has begun a run, and the server hasn't answered yet
    static bool IsWaiting(const TLCEventController& campaign);
    static inline Event<> OnLaunched;  // raised when a fleet was launched for any campaign
private:
    static void Launch(TLCEventController& campaign, const BaseFleetController& fleet);
};

}  // namespace qd
