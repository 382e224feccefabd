#pragma once
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

// An echo request to an address, and the time until its answer. Some systems don't allow programs to send such
// requests.
class Ping : public ZelObject {
public:
    static constexpr double TIMEOUT_SECONDS = 5;
    static Ref<Ping> Start(const std::string& address);  // an IPv4 address in numbers

    bool IsDone() const { return mMilliseconds != RUNNING; }
    int Milliseconds() const { return mMilliseconds; }  // at least 1; -1 if there was no answer
    void Finish(int milliseconds) { mMilliseconds = milliseconds; }
private:
    static constexpr int RUNNING = -2;
    std::atomic<int> mMilliseconds = RUNNING;
};

}  // namespace qd
