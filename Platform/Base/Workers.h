#pragma once
#include <functional>

namespace qd {

// A few threads for work that would delay a frame, such as decoding pictures. Work returns its results with
// `MainThread::Post`.
class Workers {
public:
    // Any thread can call this. Work begins in the order of the calls.
    static void Run(std::function<void()> work);
    static void Finish();
    // Drops work that hasn't begun, and waits until the rest is done. Called before the program ends.
    static void Cancel();
    // For tests: while the threads are paused, only `Finish` does work, in the order of the calls.
    static void SetPaused(bool isPaused);
    static bool ArePaused();
};

}  // namespace qd
