#pragma once
#include <functional>

namespace qd {

// A few threads for work that would hold up a frame: unpacking, decoding. Their results go back to the main thread by
// `MainThread::Post`.
class Workers {
public:
    static void Run(std::function<void()> work);  // from any thread; begun in the order given
    static void Finish();                         // waits until nothing is left; for tests and tools
    // Drops what hasn't begun and waits for the rest; called before the program ends.
    static void Cancel();
    // For tests: while its threads are paused, `Finish` does the work itself, in order.
    static void SetPaused(bool isPaused);
    static bool ArePaused();
};

}  // namespace qd
