#include "Lib/Engine/Graphics/FrameAnimator.h"
#include "Lib/Engine/Graphics/DisplayParams.h"

namespace qd {

void FrameAnimator::Init(const FrameBitmapParams& params, int numFrames) {
    constexpr float SHORTEST = 0.00001f, FOR_EVER = 1000;
    Loops = params.Loops;
    FrameSpeed = params.FrameSpeed > SHORTEST ? params.FrameSpeed : FOR_EVER;
    NumFrames = numFrames;
}

bool FrameAnimator::Update(float dt) {
    TimeAccum += dt;
    if (Finished || NumFrames <= 0 || TimeAccum < FrameSpeed) return false;
    const double frames = std::floor(static_cast<double>(TimeAccum / FrameSpeed));
    TimeAccum = std::max(TimeAccum - FrameSpeed * static_cast<float>(frames), 0.f);
    const double next = CurrentFrame + frames;  // after a long frame, several animation frames are skipped
    if (next < NumFrames) return CurrentFrame = static_cast<int>(next), true;
    if (Loops == -1 || Loops > 1) {
        if (Loops > 1) --Loops;
        CurrentFrame = static_cast<int>(std::fmod(next, NumFrames));
    } else {
        CurrentFrame = NumFrames - 1;
        Finished = true;
    }
    return true;
}

}  // namespace qd
