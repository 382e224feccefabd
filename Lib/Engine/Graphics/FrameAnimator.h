#pragma once

namespace qd {

struct FrameBitmapParams;

// Steps through the frames of a picture.
struct FrameAnimator {
    float TimeAccum = 0;    // seconds that aren't a whole frame yet
    int Loops = -1;         // how many are still to come; -1: endless
    float FrameSpeed = 15;  // seconds per frame
    int NumFrames = 0;
    int CurrentFrame = 0;
    bool Finished = false;  // it stays on its last frame

    void Init(const FrameBitmapParams& params, int numFrames);
    bool Update(float dt);  // whether the frame has changed
};

}  // namespace qd
