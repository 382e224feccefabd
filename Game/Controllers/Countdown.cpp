#include "Game/Controllers/Countdown.h"

namespace qd {

Ref<Context> Countdown::Place() const {
    Context* node = IsEnding() ? nullptr : mOwner.CurrentContext();
    return node && !mKey.empty() ? node->Get(mKey) : Ref<Context>(node);
}

void Countdown::Stop() {
    End();
    if (const Ref<Context> place = Place()) ProgressProcess::WriteDefaultData(*place);
}

void Countdown::HoldAt(double elapsed) {
    if (auto* process = dynamic_cast<Process*>(mTimer.Get())) process->SetMaxElapsed(elapsed);
}

float Countdown::Remaining() const {
    const auto* process = dynamic_cast<const Process*>(mTimer.Get());
    return process ? process->Remaining() : 0;
}

}  // namespace qd
