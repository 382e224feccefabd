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

// An order that waits for the server's answer. Its button is disabled meanwhile, and works again after the answer or a
// refusal, which has a popup of its own. After ten seconds without either, a popup says that there is no answer. Even
// then the button stays disabled until the base server has acknowledged the order (see
// `BaseGatewayConnection::HasAck`): otherwise the player could pay twice. During a battle the popup waits for the
// battle's end, as the answer may come before.
//
//     const Ref<PendingOrder> mTaking = New<PendingOrder>();
//     if (mTaking->Begin(Id(), Call::Make<&Gifts::Refresh>(this))) Comms()->Command(Id(), "take");
//     mTaking->End();                                  // call it when the answer comes, however late
//
// If the dialog that gave the order is closed, nobody calls `End`: then an acknowledgement counts as the answer. Main
// thread.
class PendingOrder : public Disposable {
public:
    // Seconds after which a popup says that there is no answer, and after which most orders stop waiting.
    static constexpr double TIMEOUT = 10, MAX_WAIT = 60;
    enum class From { BUTTON, ELSEWHERE };  // `BUTTON`: the popup also says that the button stays disabled
    // `IS_TOLD`: if the session ends before the answer, the player is told. `IS_REPEATED`: the client sends the order
    // again.
    enum class IfLost { IS_TOLD, IS_REPEATED };
    explicit PendingOrder(From from = From::BUTTON) : mFrom(from) {}

    // Sends an order to the base that the server doesn't answer with a line of its own. Such an order counts as
    // answered once it is acknowledged and has changed something: the player's resources, a value that `changes` names,
    // or the list of objects in the base.
    //
    //     PendingOrder::Send("[/instances.base.33.stateTag]", [&] { comms->AccelProcess("33", "upgrade"); });
    //
    // Returns false if nothing was sent. Either an order with the same `changes` is under way, and a popup says so, or
    // `send` has found that the order is impossible, and has told the player. An order to a map waits for the
    // acknowledgement of that map, too.
    static bool Send(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd = nullptr,
        IfLost ifLost = IfLost::IS_TOLD);
    // Shows the popup about the missing answer. For classes that have their own timers for orders.
    static void ShowNoAnswer(From from = From::ELSEWHERE);
    static void HideNoAnswer();  // closes that popup, unless another order is unanswered, too
    // Call it if the server has just said why it doesn't answer, so that no popup is shown.
    static void NoteExplained();
    // Orders that are under way when the session ends may be lost. In the next session, `ShowLostOrders` tells the
    // player which orders have had no effect: neither the values that they should change nor the player's resources
    // have changed.
    static void NoteSessionEnds();
    static void ShowLostOrders();
    static bool IsAnyUnderWay(std::string_view objectId);
    static inline Event<PendingOrder&> OnBegun;
    // Disposes an object whose time is over by the client's clock. Waits until all orders about the object are
    // answered, as the server may have received them in time.
    static void DisposeOnceAnswered(Disposable& object, std::string_view objectId);

    // Begins to wait for an order's answer. False: the last order is still under way, so the second one must not be
    // sent. `target` is the id of the object that gets the order, or empty for the player. If the server refuses an
    // order to it, the wait ends, too. `onEnd` is called in any case when the wait ends.
    [[nodiscard]] bool Begin(std::string_view target, Ref<Call> onEnd = nullptr);
    bool IsWaiting() const { return mTimer != nullptr; }
    // Does the same for an order to the base that may change nothing for a while. The acknowledgement counts as its
    // answer.
    [[nodiscard]] bool BeginWithAck(std::string_view target, Ref<Call> onEnd = nullptr);
    void NoteSent();  // call it if the order was sent later than `Begin`, after another question to the server
    // Sets the name that the player reads if the order is lost with the session. It counts as lost if neither the
    // player's resources nor the values that `alsoChanges` names have changed.
    void NoteBuys(std::string_view name, std::string_view alsoChanges = {}) {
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
    void Finish();  // ends the wait, whatever the result
    void OnTimeout();
    void WaitForAckOnly();
    void StartTimer(double seconds);
    void StopWaiting();
    struct Lost {
        std::string Name, Changes, Before = {};  // `Before`: what `CurrentState` returned when the session ended
        std::string CurrentState() const;
    };
    Lost DescribeLoss() const;
    static inline std::vector<Lost> sLost;
    static inline std::string sLostPlayerId;
    const From mFrom;
    IfLost mIfLost = IfLost::IS_TOLD;
    // `mBefore`: the values of `mChanges` before the order.
    std::string mTarget, mName, mAlsoChanges, mOwnChanges, mChanges, mBefore;
    Ref<BaseGatewayConnection> mComms;
    int mAckNumber = 0;  // the number of the acknowledgement that was requested; 0: none
    bool mIsAnswered = false, mIsNoAnswerShown = false, mEndsWithAck = false;
    int mMap = 0, mMapAckNumber = 0;  // the map to which the order went, and its acknowledgement; 0: no map
    double mBegun = 0;
    static void DisposeAnswered();
    static inline std::vector<WeakRef<PendingOrder>> sUnderWay;
    // Objects that are disposed once the orders about them are answered, with their ids.
    static inline std::vector<std::pair<WeakRef<Disposable>, std::string>> sToDispose;
    Ref<Call> mOnEnd;
    Ref<ScheduledCall> mTimer;
};

// One `PendingOrder` for each of several objects, by their ids. The player's friends are an example.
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
