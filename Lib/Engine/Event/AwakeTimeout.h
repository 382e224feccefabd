#pragma once
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A timeout for an answer. While the device sleeps or shows another app, no answer can arrive, so this time doesn't
// count: each frame counts as one second at most.
class AwakeTimeout : public ScheduledCall {
public:
    using ScheduledCall::ScheduledCall;
    bool OnUpdate(float deltaTime) override { return ScheduledCall::OnUpdate(std::min(deltaTime, 1.f)); }
};

}  // namespace qd
