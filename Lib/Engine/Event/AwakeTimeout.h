#pragma once
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A time limit for an answer from a server. While the device sleeps or shows another app, no answer can arrive, so that
// time doesn't count: each frame counts as one second at most.
class AwakeTimeout : public ScheduledCall {
public:
    using ScheduledCall::ScheduledCall;
    bool OnUpdate(float deltaTime) override { return ScheduledCall::OnUpdate(std::min(deltaTime, 1.f)); }
};

}  // namespace qd
