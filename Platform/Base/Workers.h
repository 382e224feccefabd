#pragma once
#include <functional>

namespace qd {

// A few threads for work that would delay a frame, such as unpacking and decoding. The work passes its results to the
// main thread with `MainThread::Post`.
class Workers {
public:
    // Can be called on any thread; work is begun in the order of the calls.
    static void Run(std::function<void()> work);
    static void Finish();  // waits until all work is done; for tests and tools
    // Drops work that hasn't begun, and waits for the rest. Called before the program ends.
    static void Cancel();
    // For tests: while the threads are paused, `Finish` does the work itself, in order.
    static void SetPaused(bool isPaused);
    static bool ArePaused();
};

}  // namespace qd
