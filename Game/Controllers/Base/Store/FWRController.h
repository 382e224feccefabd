#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

class PendingOrder;

// A gift for each of a new player's first visits. Dialogs read "days", and "reward.N" with its "state", in this
// object's node. "/dialog.gifts.isTaking" is 1 until the server has answered, or for ten seconds if it doesn't. Gifts
// that the player hasn't taken by then are announced again.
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
    bool CollectReward(int day);     // false: another gift is being taken
    void CollectAll();               // takes all gifts that are ready
    bool PendingFWRRequest = false;  // the server wants to show the gifts, and the player hasn't seen them yet
private:
    void ResponseOnOpen(LineSubject, float time, std::optional<std::string_view> mustCollect);
    void ResponseOnTimer(LineSubject, float seconds);
    void ResponseOnDone();
    void ResponseOnCollected();
    void OnTimerCompleted();
    void OnWaited();
    bool Ask(int first, int last);
    bool IsCollectionComplete() const;
    bool IsAnyWaiting(int first, int last) const;  // whether a gift of these days is ready to be taken
    static const LineTable<FWRController> EVENTS;
    const Ref<PendingOrder> mPendingOrder;
    Countdown mTimer{*this, "timer"};
    int mFirstAsked = 0, mLastAsked = 0;  // the days whose gifts are being taken
    bool mMarkForDispose = false;
};

}  // namespace qd
