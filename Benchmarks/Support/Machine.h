// How fast the machine is at this moment. The host of a virtual one gives up to half of its speed to others, for
// seconds to minutes, and nothing in it says so.
#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <numeric>
#include <string>
#include <thread>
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
    void WaitUntilFast(std::chrono::steady_clock::time_point end) {
        while (!IsFast() && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(std::chrono::milliseconds(500));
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
};

}  // namespace qd
