#pragma once

namespace qd {

struct FrameBitmapParams;

// Steps through the frames of a picture.
struct FrameAnimator {
    float TimeAccum = 0;    // the time since the last change of the frame, in seconds
    int Loops = -1;         // how many are still to come; -1: endless
    float FrameSpeed = 15;  // seconds per frame
    int NumFrames = 0;
    int CurrentFrame = 0;
    bool Finished = false;  // the animation has ended, and shows its last frame

    void Init(const FrameBitmapParams& params, int numFrames);
    bool Update(float dt);  // whether the frame has changed
};

}  // namespace qd
