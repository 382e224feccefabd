#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include <functional>
#include <map>
#include <string>

namespace qd {

class BaseGatewayConnection;
class ScheduledCall;

// An order that waits for the server's answer. Meanwhile, the button for the order is disabled, as the player could pay
// twice otherwise. If neither an answer nor a refusal comes within ten seconds, a popup says so. If the dialog that
// gave the order is closed, the server's acknowledgement counts as the answer. Main thread.
//
//     const Ref<PendingOrder> mTaking = New<PendingOrder>();
//     if (mTaking->Begin(Id(), Call::Make<&Gifts::Refresh>(this))) Comms()->Command(Id(), "take");
//     mTaking->End();                                  // call it when the answer comes, even if it is late
class PendingOrder : public Disposable {
public:
    // Seconds until a popup says that there is no answer, and seconds after which most orders stop waiting.
    static constexpr double TIMEOUT = 10, MAX_WAIT = 60;
    // Where the order comes from. After an order from a button, the popup about the missing answer also says that the
    // button stays disabled.
    enum class From { BUTTON, ELSEWHERE };
    // What happens if the session ends before the answer. `IS_TOLD`: the player gets a notice. `IS_REPEATED`: the
    // client sends the order again.
    enum class IfLost { IS_TOLD, IS_REPEATED };
    explicit PendingOrder(From from = From::BUTTON) : mFrom(from) {}

    // Sends an order to which the server has no special answer. Such an order is answered once the server has
    // acknowledged it and something has changed: the player's resources, a value in `changes`, or the list of objects
    // in the base.
    //
    // `changes` is a text with placeholders for the values that the order should change. For example,
    // "[/instances.base.33.stateTag]" is the state of the object with the id 33.
    //
    // Returns false if nothing was sent: an order with the same `changes` still waits, or `send` has found that the
    // order isn't possible.
    static bool Send(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd = nullptr,
        IfLost ifLost = IfLost::IS_TOLD);
    // Shows the popup about a missing answer. For classes that have their own timers for orders.
    static void ShowNoAnswer(From from = From::ELSEWHERE);
    static void HideNoAnswer();  // closes the popup, unless another order has no answer either
    // Call it when the player gets a message that may explain why the server doesn't answer. The orders that are
    // waiting at this moment then show no popup about a missing answer.
    static void HideNoAnswerPopups();
    // If a session ends, orders without an answer may be lost. In the next session, `ShowLostOrders` tells the player
    // which orders have had no effect.
    static void NoteSessionEnds();
    static void ShowLostOrders();
    static bool IsAnyUnderWay(std::string_view objectId);
    static inline Event<PendingOrder&> OnBegun;
    // Disposes an object whose time is over, such as a sale. Waits until all orders to the object are answered, since
    // the server may have received them in time.
    static void DisposeOnceAnswered(Disposable& object, std::string_view objectId);

    // Starts waiting for an order's answer. Returns false if the last order still waits, and then this one must not be
    // sent. `target` is the id of the object that gets the order; empty: the player. The wait also ends if the server
    // refuses an order to `target`. `onEnd` is always called when the wait ends.
    [[nodiscard]] bool Begin(std::string_view target, Ref<Call> onEnd = nullptr);
    bool IsWaiting() const { return mTimer != nullptr; }
    // Like `Begin`, but the wait also ends as soon as the base server has acknowledged the order. This is for orders to
    // which the server may send no other answer.
    [[nodiscard]] bool BeginWithAck(std::string_view target, Ref<Call> onEnd = nullptr);
    // Call it if the order is sent some time after `BeginWithAck`. The wait then ends with an acknowledgement that the
    // server sends after the order.
    void NoteSent();
    // Sets the name of the order for the notice about lost orders. `alsoChanges` has placeholders for the values that
    // the order changes, apart from the player's resources.
    void SetLossNotice(std::string_view name, std::string_view alsoChanges = {}) {
        mName = name;
        mAlsoChanges = alsoChanges;
    }
    void End();
    void Dispose() override;

private:
    static constexpr std::string_view ANYTHING = "*";
    void OnDenied(std::string_view target, std::string_view reason);
    void OnServerAnswered();
    void WaitForAck();
    void OnAck();
    void CheckAnswer();
    bool HasArrived() const;
    void Finish();
    void OnTimeout();
    void WaitForAckOnly();
    void StartTimer(double seconds);
    void StopWaiting();
    struct Lost {
        std::string Name, Changes, Before = {};  // `Before`: the result of `CurrentState` when the session ended
        std::string CurrentState() const;
    };
    Lost DescribeLoss() const;
    static inline std::vector<Lost> sLost;
    static inline std::string sLostPlayerId;
    const From mFrom;
    IfLost mIfLost = IfLost::IS_TOLD;
    // `mBefore`: the values in `mChanges` before the order
    std::string mTarget, mName, mAlsoChanges, mOwnChanges, mChanges, mBefore;
    Ref<BaseGatewayConnection> mComms;
    int mAckNumber = 0;  // the number of the acknowledgement that the order waits for; 0: none
    bool mIsAnswered = false, mIsNoAnswerShown = false, mEndsWithAck = false;
    int mMap = 0, mMapAckNumber = 0;  // the map that got the order, and the number of its acknowledgement; 0: no map
    double mBegun = 0;
    static void DisposeAnswered();
    static inline std::vector<WeakRef<PendingOrder>> sUnderWay;
    // Objects that are disposed once the orders to them are answered, with their ids.
    static inline std::vector<std::pair<WeakRef<Disposable>, std::string>> sToDispose;
    Ref<Call> mOnEnd;
    Ref<ScheduledCall> mTimer;
};

// A `PendingOrder` for each of several objects, such as the player's friends. The key is the object's id.
class PendingOrders : public Disposable {
public:
    [[nodiscard]] bool Begin(std::string_view id);
    bool IsWaiting(std::string_view id) const;
    void End(std::string_view id);
    void Dispose() override;

private:
    std::map<std::string, Ref<PendingOrder>, std::less<>> mOrders;
};

}  // namespace qd
