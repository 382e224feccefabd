// How fast the machine is at this moment. The host of a virtual one gives up to half of its speed to others, for
// seconds to minutes, and nothing in it says so.
#pragma once
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <fstream>
#include <numeric>
#include <random>
#include <string>
#include <thread>
#include <vector>

namespace qd {

class Machine {
public:
    explicit Machine(std::string file) : mFile(std::move(file)) {  // keeps its best for other programs and days
        std::iota(mWay.begin(), mWay.end(), 0u);
        std::minstd_rand random(1);
        for (size_t i = mWay.size() - 1; i > 0; --i) std::swap(mWay[i], mWay[random() % i]);  // one way through all
        std::ifstream(mFile) >> mBest;
    }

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
    // Half a millisecond: jumps through what fits in a core's own cache, each followed by sums that don't wait for it.
    void Work() {
        uint32_t at = mSum & 1;
        for (int i = 0; i < 30'000; ++i) {
            at = mWay[at];
            for (uint32_t part = 0; part < 8; ++part) mSums[part] = mSums[part] * 1664525 + part;
        }
        mSum = mSum + at + mSums[at % 8];
    }
    const std::string mFile;
    std::vector<uint32_t> mWay = std::vector<uint32_t>(64 << 10);
    std::array<uint32_t, 8> mSums{};
    volatile uint32_t mSum = 0;
    double mBest = 0;  // seconds
};

}  // namespace qd
