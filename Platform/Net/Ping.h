#pragma once
#include "Platform/Base/Object.h"
#include <string>

namespace qd {

// An echo request to an address, and how long its answer took. Some systems let no program send one.
class Ping : public ZelObject {
public:
    static constexpr double TIMEOUT_SECONDS = 5;
    static Ref<Ping> Start(const std::string& address);  // an IPv4 address in numbers

    bool IsDone() const { return mMilliseconds != RUNNING; }
    int Milliseconds() const { return mMilliseconds; }  // at least 1, or -1 when there was no answer
    void Finish(int milliseconds) { mMilliseconds = milliseconds; }
private:
    static constexpr int RUNNING = -2;
    std::atomic<int> mMilliseconds = RUNNING;
};

}  // namespace qd
