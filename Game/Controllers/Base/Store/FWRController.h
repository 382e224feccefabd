#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A gift for each of a new player's first visits. Dialogs read "days", and "reward.N" with its "state", in its node.
class FWRController : public BaseObjectController {
public:
    enum class RewardState { MISSED, COLLECTED, WAITING_FOR_COLLECTION, NEXT, FUTURE };

    void Init() override;
    void Dispose() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    int Days() const { return Node().GetValueOrElse("days", 0); }
    RewardState StateOf(int day) const;
    void CollectReward(int day);
    void CollectAll();               // each that waits
    bool PendingFWRRequest = false;  // the server wants the player to see them, and they haven't yet
private:
    void ResponseOnOpen(LineSubject, float time, std::optional<std::string_view> mustCollect);
    void ResponseOnTimer(LineSubject, float seconds);
    void ResponseOnDone();
    void ResponseOnCollected();
    void OnTimerCompleted();
    bool IsCollectionComplete() const;
    static const LineTable<FWRController> EVENTS;
    Countdown mTimer{*this, "timer"};
    bool mMarkForDispose = false;
};

}  // namespace qd
