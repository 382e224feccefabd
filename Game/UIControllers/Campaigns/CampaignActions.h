#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseFleetController;
class TLCEventController;

// The button for the next step of a campaign. A fleet can only be sent while a run is under way, so a run is begun
// first if needed.
class CampaignActions : public ZelBehaviour {
    DESCRIBED(CampaignActions, ZelBehaviour)
    DESCRIBED_END
public:
    void Take(TLCEventController& campaign);
    // whether the server hasn't answered yet after the player has begun a run
    static bool IsWaiting(const TLCEventController& campaign);
    static inline Event<> OnLaunched;  // raised when a fleet was launched for any campaign
private:
    static void Launch(TLCEventController& campaign, const BaseFleetController& fleet);
};

}  // namespace qd
