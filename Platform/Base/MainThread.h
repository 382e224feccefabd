#pragma once
#include <exception>
#include <functional>

namespace qd {

// The hand-over queue: what other threads post runs on the main thread at the start of its next frame, in order.
class MainThread {
public:
    static bool IsHere();  // the thread that first asked, or last said `SetHere`
    static void SetHere();
    static void Post(std::function<void()> action);
    // What is posted meanwhile waits for the next call. An action that throws doesn't keep the next ones from running.
    static void RunPosted();
    static void SetErrorHandler(void (*handler)(const std::exception& error));  // else the console gets it
};

}  // namespace qd
