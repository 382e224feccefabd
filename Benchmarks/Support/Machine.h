// How fast the machine is at this moment. The host of a virtual one gives up to half of its speed to others, for
// seconds to minutes, and nothing in it says so.
#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <numeric>
#include <sched.h>
#include <string>
#include <vector>

namespace qd {

class Machine {
public:
    // The file keeps its best for other programs and days.
    explicit Machine(std::string file) : mFile(std::move(file)) { std::ifstream(mFile) >> mBest; }

    // A part of the best that it has ever shown: 1 is all of it.
    double Speed() {
        using namespace std::chrono;
        std::array<double, 31> times;
        for (double& seconds : times) {
            const auto start = steady_clock::now();
            Work();
            seconds = duration<double>(steady_clock::now() - start).count();
        }
        std::ranges::nth_element(times, times.begin() + times.size() / 2);
        const double now = times[times.size() / 2];
        if (mBest == 0 || now < mBest) std::ofstream(mFile) << (mBest = now);
        return mBest / now;
    }
    bool IsFast() { return Speed() > 0.9; }
    // Its other guests are busy on some cores and not on others, for which a program may run at half of its speed. A
    // thread that works stays where it is, unless it is told to go.
    void GoToNextCore() {
        cpu_set_t all, next;
        CPU_ZERO(&next);
        if (sched_getaffinity(0, sizeof(all), &all) != 0 || CPU_COUNT(&all) == 0) return;
        do mCore = (mCore + 1) % CPU_SETSIZE;
        while (!CPU_ISSET(mCore, &all));
        CPU_SET(mCore, &next);
        sched_setaffinity(0, sizeof(next), &next);
        sched_setaffinity(0, sizeof(all), &all);  // threads that it begins may go anywhere
    }
private:
    // Half a millisecond. First sums that keep the whole core busy, so that one which is shared takes twice as
    // long; then a way through memory that lies in the cache which all cores share.
    void Work() {
        std::array<uint32_t, 10> sums{};
        for (int i = 0; i < 30'000; ++i)
            for (uint32_t& sum : sums) sum = sum * 1664525 + mMemory[sum >> 24] + 1;
        uint64_t all = 0;
        for (const uint32_t part : mMemory) all += part;
        mSum = mSum + std::accumulate(sums.begin(), sums.end(), all);
    }
    const std::string mFile;
    const std::vector<uint32_t> mMemory = std::vector<uint32_t>(1 << 20, 3);
    volatile uint64_t mSum = 0;
    double mBest = 0;  // seconds
    int mCore = 0;
};

}  // namespace qd
