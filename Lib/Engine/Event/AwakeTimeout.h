#pragma once
#include "Lib/Engine/Event/Process.h"

namespace qd {

// A timeout for an answer. Time in which the device slept or showed another app doesn't count, as no answer could come
// then: each frame counts for one second at most.
class AwakeTimeout : public ScheduledCall {
public:
    using ScheduledCall::ScheduledCall;
    bool OnUpdate(float deltaTime) override { return ScheduledCall::OnUpdate(std::min(deltaTime, 1.f)); }
};

}  // namespace qd
