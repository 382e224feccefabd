#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

class PendingOrder;

// The gifts that a new player gets on each of the first days. In this object's node, "days" is the number of gifts, and
// "reward.N.state" says whether the player can take the gift of day N, has taken it or has missed it.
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

    static constexpr int MOST_DAYS = 100;
    int Days() const { return std::min(Node().GetValueOrElse("days", 0), MOST_DAYS); }
    RewardState StateOf(int day) const;
    bool IsAnyWaiting() const { return IsAnyWaiting(0, Days() - 1); }
    bool CollectReward(int day);  // returns false while another gift is being taken
    void CollectAll();
    // the server has asked the client to show the gifts, and the player hasn't seen them yet
    bool PendingFWRRequest = false;
private:
    void ResponseOnOpen(LineSubject, float time, std::optional<std::string_view> mustCollect);
    void ResponseOnTimer(LineSubject, float seconds);
    void ResponseOnDone();
    void ResponseOnCollected();
    void OnTimerCompleted();
    void OnWaited();
    bool Ask(int first, int last);
    bool IsCollectionComplete() const;
    bool IsAnyWaiting(int first, int last) const;  // whether the player can take a gift of these days now
    static const LineTable<FWRController> EVENTS;
    const Ref<PendingOrder> mPendingOrder;
    Countdown mTimer{*this, "timer"};
    int mFirstAsked = 0, mLastAsked = 0;
    bool mMarkForDispose = false;
};

}  // namespace qd
