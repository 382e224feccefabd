#pragma once
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A time limit for an answer from a server. Each frame counts as one second at most, since no answer can arrive while
// the device sleeps or shows another app.
class AnswerTimeout : public ScheduledCall {
public:
    using ScheduledCall::ScheduledCall;
    bool OnUpdate(float deltaTime) override { return ScheduledCall::OnUpdate(std::min(deltaTime, 1.f)); }
};

}  // namespace qd
