#pragma once

namespace qd {

struct FrameBitmapParams;

struct FrameAnimator {
    float TimeAccum = 0;    // seconds since the last change
    int Loops = -1;         // the remaining repetitions; -1: endless
    float FrameSpeed = 15;  // seconds for which each frame is shown
    int NumFrames = 0;
    int CurrentFrame = 0;
    bool Finished = false;

    void Init(const FrameBitmapParams& params, int numFrames);
    bool Update(float dt);  // true if the frame has changed
};

}  // namespace qd
