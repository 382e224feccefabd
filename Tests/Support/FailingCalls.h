#pragma once
#include <atomic>

namespace qd {

// While it lives, one of the network's socket calls fails: the n-th one from now on, as when the system or the network
// gives way at the worst moment. Calls of other threads work.
class FailingCall {
public:
    explicit FailingCall(int number);
    ~FailingCall();
    FailingCall(const FailingCall&) = delete;
    static bool HasFailed();  // false while there were fewer calls
};

}  // namespace qd
