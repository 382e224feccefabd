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

// An order that waits for the server's word. Its button rests meanwhile, and works again whatever happens: the answer,
// or a refusal, which its own popup tells. Of ten seconds of silence the player reads here. Even then it rests until a
// receipt of the base's server says that the order isn't on its way any more: else one would pay twice. In the middle
// of a battle nothing is told: that waits for its end, and the answer may come before.
//
//     const Ref<Patience> mTaking = New<Patience>();
//     if (mTaking->Begin(Id(), Call::Make<&Gifts::Refresh>(this))) Comms()->Command(Id(), "take");
//     mTaking->End();                                  // its answer has come, however late
//
// Silence is told even if whoever asked is gone, unless there is a receipt: the order was given. Main thread.
class Patience : public Disposable {
public:
    static constexpr double SECONDS = 10, LONGEST = 60;
    enum class From { BUTTON, ELSEWHERE };       // a button rests meanwhile, which the player reads after a silence
    enum class IfLost { IS_TOLD, IS_REPEATED };  // with its session: the client gives some orders anew in the next one
    explicit Patience(From from = From::BUTTON) : mFrom(from) {}

    // For orders to the base that have no word of their own for an answer. It has come once there is a receipt, and
    // since the order something has changed: the purse or a value that is named, or something new is in the base.
    //
    //     Patience::Order("[/instances.base.33.stateTag]", [&] { comms->AccelProcess("33", "upgrade"); });
    //
    // False if nothing was sent: the last order that changes the same is under way, of which the player reads here, or
    // `send` has found that it is off, and has told so. An order to a map waits for a receipt of that map, too.
    static bool Order(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd = nullptr,
        IfLost ifLost = IfLost::IS_TOLD);
    static void TellSilence(From from = From::ELSEWHERE);  // for those who have a clock of their own
    static void TakeBackSilence();                         // the same: an answer has come after all
    static void NoteExplained();  // the server has just said why it doesn't answer: the player knows
    // The session ends, and what is under way may be lost with it. The next one tells the player which orders haven't
    // arrived: those that have changed neither what they should nor the purse.
    static void NoteSessionEnds();
    static void TellLostOrders();
    static bool IsAnyUnderWay(std::string_view objectId);
    static inline Event<Patience&> OnBegun;
    // By the client's clock its time is over. The server may have taken an order for it in time, and still tell so.
    static void EndOnceAnswered(Disposable& object, std::string_view objectId);

    // False while the last order is under way: a second tap does nothing. A refusal of the `target`, an object's id or
    // empty for the player, ends it as well; `onEnd` is called however it ends.
    [[nodiscard]] bool Begin(std::string_view target, Ref<Call> onEnd = nullptr);
    bool IsWaiting() const { return mTimer != nullptr; }
    // The same for an order to the base that may change nothing for a while: its receipt is its answer.
    [[nodiscard]] bool BeginWithReceipt(std::string_view target, Ref<Call> onEnd = nullptr);
    void NoteSent();  // only now, as something else had to be asked first
    // Told by this name if the session ends before its answer, unless the purse or `alsoChanges` is another one then.
    void NoteBuys(std::string_view name, std::string_view alsoChanges = {}) {
        mBought = name;
        mAlsoChanges = alsoChanges;
    }
    void End();
    void Dispose() override;

private:
    static constexpr std::string_view ANYTHING = "*";
    void OnDenied(std::string_view target, std::string_view reason);
    void OnNews();
    void WaitForReceipt();
    void OnReceipt();
    void Look();
    bool HasArrived() const;
    void Finish();  // whatever has come of it
    void GiveUp();
    void Rest();
    void Wait(double seconds);
    void Stop();
    struct Lost {
        std::string Name, Changes, Before = {};  // how it looked as the session ended
        std::string Look() const;
    };
    Lost WhatIsLost() const;
    static inline std::vector<Lost> sLost;
    static inline std::string sWhoseLost;
    const From mFrom;
    IfLost mIfLost = IfLost::IS_TOLD;
    std::string mTarget, mBought, mAlsoChanges, mOwnChanges, mChanges, mBefore;  // the last: what those values were
    Ref<BaseGatewayConnection> mComms;
    int mReceipt = 0;  // the question whose answer it is; none is asked at first where the order has its own answer
    bool mIsAnswered = false, mIsSilenceTold = false, mTakesReceipt = false;
    int mMap = 0, mMapReceipt = 0;  // for an order to that map
    double mBegun = 0;
    static void EndAnswered();
    static inline std::vector<WeakRef<Patience>> sUnderWay;
    static inline std::vector<std::pair<WeakRef<Disposable>, std::string>> sEnding;  // with their ids
    Ref<Call> mOnEnd;
    Ref<ScheduledCall> mTimer;
};

// The same for several things that are told apart by their ids, such as the player's friends.
class Patiences : public Disposable {
public:
    [[nodiscard]] bool Begin(std::string_view id);
    bool IsWaiting(std::string_view id) const;
    void End(std::string_view id);
    void Dispose() override;

private:
    std::map<std::string, Ref<Patience>, std::less<>> mOrders;
};

}  // namespace qd
