#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Lib/Engine/Event/Process.h"
#include <map>

namespace qd {

// The server asks the client to let the player rate the game. It may send several requests, each with a reason and a
// delay. Only the first request whose delay is over is used.
class RateGameController : public BaseObjectController {
    using Text = std::string_view;
public:
    bool DispatchEvent(Tokens line) override;

    void MarkEventRead(Text responseCode) const;  // call it when the player has seen the question
    void MarkComplete() const;                    // call it when the player shouldn't be asked again

    Event<Text> OnTriggerRateGame;  // the code of the reason that the server has sent
private:
    static const LineTable<RateGameController> EVENTS;
    void StartTimerEvent(LineSubject, float delay, Text responseCode);
    void TriggerRateGame(Text responseCode);
    std::map<std::string, RunningTimer, std::less<>> mActiveTimers;
    bool mHasTriggered = false;
};

}  // namespace qd
