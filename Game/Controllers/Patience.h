#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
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
class Patience : public Disposable {
public:
    static constexpr double SECONDS = 10;
    // False while the last order is under way: a second tap does nothing. A refusal of the `target`, an object's id or
    // empty for the player, ends it as well; `onEnd` is called however it ends.
    [[nodiscard]] bool Begin(std::string_view target, Ref<Call> onEnd = nullptr);
    bool IsWaiting() const { return mTimer != nullptr; }
    void End();
    void Dispose() override;

private:
    void OnDenied(std::string_view target, std::string_view reason);
    void GiveUp();
    void Stop();
    std::string mTarget;
    Ref<Call> mOnEnd;
    Ref<ScheduledCall> mTimer;
};

// The same for several things that are told apart by their ids, such as the player's friends.
class Patiences : public Disposable {
public:
    [[nodiscard]] bool Begin(std::string_view id);
    void End(std::string_view id);
    void Dispose() override;

private:
    std::map<std::string, Ref<Patience>, std::less<>> mOrders;
};

}  // namespace qd
