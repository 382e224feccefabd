#pragma once
#include <functional>

namespace qd {

// The hand-over queue: what other threads post runs on the main thread at the start of its next frame, in order.
class MainThread {
public:
    static bool IsHere();                               // the thread that first asked, or last said `SetHere`
    static void SetHere();
    static void Post(std::function<void()> action);
    static void RunPosted();                            // what is posted meanwhile waits for the next call; errors are logged
};

}  // namespace qd
