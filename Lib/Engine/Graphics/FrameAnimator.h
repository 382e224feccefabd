#pragma once

namespace qd {

struct FrameBitmapParams;

// Shows the frames of an animated picture one after another.
struct FrameAnimator {
    float TimeAccum = 0;    // the time since the last change, in seconds
    int Loops = -1;         // the remaining repetitions; -1: endless
    float FrameSpeed = 15;  // seconds for which each frame is shown; `Init` sets it
    int NumFrames = 0;
    int CurrentFrame = 0;
    bool Finished = false;  // the animation has ended and shows its last frame

    void Init(const FrameBitmapParams& params, int numFrames);
    bool Update(float dt);  // true if the frame has changed
};

}  // namespace qd
