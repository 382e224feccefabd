#pragma once
#include "Lib/Engine/Event/Process.h"

namespace qd {

// Ends the wait for an answer. Time that the device has slept, or shown another app, doesn't count: none could come.
class WakingCall : public ScheduledCall {
public:
    using ScheduledCall::ScheduledCall;
    bool OnUpdate(float deltaTime) override { return ScheduledCall::OnUpdate(std::min(deltaTime, 1.f)); }
};

}  // namespace qd
