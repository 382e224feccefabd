#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

class PendingOrder;

// A gift for each of a new player's first visits. Dialogs read "days", and "reward.N" with its "state", in its node;
// "/dialog.gifts.isTaking" is 1 until the server has answered, or hasn't for ten seconds. Gifts that still wait then
// are announced again.
class FWRController : public BaseObjectController {
public:
    enum class RewardState { MISSED, COLLECTED, WAITING_FOR_COLLECTION, NEXT, FUTURE };

    FWRController();
    void Init() override;
    void Dispose() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }

    int Days() const { return Node().GetValueOrElse("days", 0); }
    RewardState StateOf(int day) const;
    bool IsAnyWaiting() const { return IsAnyWaiting(0, Days() - 1); }
    bool CollectReward(int day);     // false while another gift is being taken
    void CollectAll();               // takes every gift that waits
    bool PendingFWRRequest = false;  // the server wants the player to see the gifts, and they haven't yet
private:
    void ResponseOnOpen(LineSubject, float time, std::optional<std::string_view> mustCollect);
    void ResponseOnTimer(LineSubject, float seconds);
    void ResponseOnDone();
    void ResponseOnCollected();
    void OnTimerCompleted();
    void OnWaited();
    bool Ask(int first, int last);
    bool IsCollectionComplete() const;
    bool IsAnyWaiting(int first, int last) const;  // days
    static const LineTable<FWRController> EVENTS;
    const Ref<PendingOrder> mPendingOrder;
    Countdown mTimer{*this, "timer"};
    int mFirstAsked = 0, mLastAsked = 0;  // days
    bool mMarkForDispose = false;
};

}  // namespace qd
