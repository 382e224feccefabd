#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

class TLCEventController;

// Takes the next step of a campaign, whichever that is: a run that must begin first begins, and the fleet follows.
class CampaignActions : public ZelBehaviour {
    DESCRIBED(CampaignActions, ZelBehaviour)
    DESCRIBED_END
public:
    void Take(TLCEventController& campaign);
    void Follow(const TLCEventController& campaign);  // whenever the campaign has changed
    bool IsWaiting() const { return mIsWaiting; }
    void Forget() { mIsWaiting = false; }  // the player has gone to another campaign
    Event<> OnLaunched;
private:
    void Begin(TLCEventController& campaign);
    void OnAnswered(TLCEventController& campaign);
    void Launch(const TLCEventController& campaign);
    bool mIsWaiting = false;  // for the run
};

}  // namespace qd
