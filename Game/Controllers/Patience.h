#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Lib/Engine/GameData/ContextNode.h"
#include <functional>
#include <map>
#include <string>

namespace qd {

class ScheduledCall;

// An order that waits for the server's word. Its button rests meanwhile, and works again whatever happens: the answer,
// a refusal, which its own popup tells, or ten seconds of silence, of which the player reads here.
//
//     const Ref<Patience> mTaking = New<Patience>();
//     if (mTaking->Begin(Id(), Call::Make<&Gifts::Refresh>(this))) Comms()->Command(Id(), "take");
//     mTaking->End();                                  // its answer has come, however late
//
// Silence is told even if whoever asked is gone: the order was given. Main thread.
class Patience : public Disposable, public IBindable {
public:
    static constexpr double SECONDS = 10;
    // For orders that have no word of their own for an answer: the purse changes, or one of the values that are named,
    // or something new is in the base.
    //
    //     Patience::Order("[/instances.base.33.stateTag]", [&] { comms->AccelProcess("33", "upgrade"); });
    //
    // False while the last one that changes the same is under way: nothing is sent, and the player reads so.
    static bool Order(std::string_view changes, const std::function<void()>& send, Ref<Call> onEnd = nullptr);
    static void TellSilence();  // for those who have a clock of their own

    // False while the last order is under way: a second tap does nothing. A refusal of the `target`, an object's id or
    // empty for the player, ends it as well; `onEnd` is called however it ends.
    [[nodiscard]] bool Begin(std::string_view target, Ref<Call> onEnd = nullptr);
    bool IsWaiting() const { return mTimer != nullptr; }
    void End();
    void Dispose() override;
    void UpdateBind() override;
    void RecreateBinds() override;

private:
    static constexpr std::string_view ANYTHING = "*";
    void OnDenied(std::string_view target, std::string_view reason);
    void GiveUp();
    void Stop();
    std::string mTarget, mChanges, mBefore;  // what those values were
    ContextBinds mBinds;
    double mBegun = 0;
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
