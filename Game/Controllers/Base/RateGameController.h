#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Engine/Event/Process.h"
#include <map>

namespace qd {

// The server's request to ask the player for a rating of the game. The server may send several, each with its reason
// and a delay. The first one that is due is used, and the others are ignored.
class RateGameController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;

    void MarkEventRead(Text responseCode) const;  // call it when the player sees the question
    void MarkComplete() const;                    // call it when the player shouldn't be asked again

    Event<Text> OnTriggerRateGame;  // the code of the reason for which the player is asked
private:
    static const LineTable<RateGameController> EVENTS;
    void StartTimerEvent(LineSubject, float delay, Text responseCode);
    void TriggerRateGame(Text responseCode);
    std::map<std::string, RunningTimer, std::less<>> mActiveTimers;
    bool mHasTriggered = false;
};

}  // namespace qd
