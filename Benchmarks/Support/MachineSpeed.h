// Measures how fast the machine is at this moment. A virtual machine may lose up to half of its speed to others on the
// same host, for seconds to minutes, without any sign of it.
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

class MachineSpeed {
public:
    // `file` keeps the shortest time that `Work` has ever taken, for later runs.
    explicit MachineSpeed(std::string file) : mFile(std::move(file)) { std::ifstream(mFile) >> mBest; }

    // Returns the machine's speed at this moment. 1 is the highest speed that was ever measured, 0.5 is half of it.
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
    // Other virtual machines may slow down some cores of the host. A busy thread stays on its core, so this function
    // moves it to the next one.
    void GoToNextCore() {
        cpu_set_t all, next;
        CPU_ZERO(&next);
        if (sched_getaffinity(0, sizeof(all), &all) != 0 || CPU_COUNT(&all) == 0) return;
        do mCore = (mCore + 1) % CPU_SETSIZE;
        while (!CPU_ISSET(mCore, &all));
        CPU_SET(mCore, &next);
        sched_setaffinity(0, sizeof(next), &next);
        sched_setaffinity(0, sizeof(all), &all);  // from now on, this thread and those that it starts may use any core
    }
private:
    // Takes half a millisecond at full speed. First it computes sums, which take twice as long if another program uses
    // the same core. Then it reads memory from the cache that all cores share.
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
    double mBest = 0;
    int mCore = 0;
};

}  // namespace qd
