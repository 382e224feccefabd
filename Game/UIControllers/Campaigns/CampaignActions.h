#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

class BaseFleetController;
class TLCEventController;

// The button for the next step of a campaign. The player attacks the enemies of a campaign in runs, which are timed
// attempts.
class CampaignActions : public ZelBehaviour {
    DESCRIBED(CampaignActions, ZelBehaviour)
    DESCRIBED_END
public:
    void DoNextStep(TLCEventController& campaign);
    // whether the player has begun a run (a timed attempt), and the server hasn't answered yet
    static bool IsWaiting(const TLCEventController& campaign);
    static inline Event<> OnLaunched;
private:
    static void Launch(TLCEventController& campaign, const BaseFleetController& fleet);
};

}  // namespace qd
