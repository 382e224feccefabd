#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Engine/Event/Process.h"
#include <map>

namespace qd {

// The server's wish that the player rates the game. It may come with a delay, and for several reasons; the first that
// is due counts, and only once.
class RateGameController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;

    void MarkEventRead(Text responseCode) const;  // call it when the player sees the question
    void MarkComplete() const;                    // call it when the player needn't be asked again

    Event<Text> OnTriggerRateGame;  // the code of the reason for which the player is asked
private:
    static const LineTable<RateGameController> EVENTS;
    void StartTimerEvent(LineSubject, float delay, Text responseCode);
    void TriggerRateGame(Text responseCode);
    std::map<std::string, RunningTimer, std::less<>> mActiveTimers;
    bool mHasTriggered = false;
};

}  // namespace qd
