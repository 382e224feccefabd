#pragma once
#include "Game/Controllers/ObjectController.h"

namespace qd {

// Time of an object that runs out. Dialogs read "duration", "cur", "rem" and "elapsed" in a child of the object's node.
//
//     Countdown Refund{*this, "refundTimer"};
//     Refund.Start(30, 0, Call::Make<&Module::OnRefundExpired>(this));
class Countdown {
public:
    Countdown(ObjectController& owner, std::string_view key) : mOwner(owner), mKey(key) {}
    Countdown(const Countdown&) = delete;
    ~Countdown() { End(); }
    // Seconds, and the part that is over already. In place of the one that runs, which doesn't call any more; one without time left
    // calls at once.
    void Start(double duration, double completed, Ref<Call> onComplete);
    void Stop();                                        // doesn't call, and leaves zeros in the node; so does disposing the object
    bool IsRunning() const { return Remaining() > 0; }
    float Remaining() const;                            // seconds; 0 when none runs
private:
    class Timer;
    void End();
    ObjectController& mOwner;
    const std::string mKey;
    Ref<Timer> mTimer;
};

}  // namespace qd
