#pragma once
#include <cstdint>
#include <string>

namespace qd {

// Random numbers, all equally likely. The same seed gives the same numbers on every machine.
class Random {
public:
    explicit Random(uint64_t seed) { SetSeed(seed); }
    static Random& Shared();  // each thread has its own, with a new seed at each start
    void SetSeed(uint64_t seed);
    uint32_t Next();
    float Unit() { return static_cast<float>(Next() >> 8) * 0x1p-24f; }  // from 0 to 1, without 1
    // from `low` to `high`, including both
    float Range(float low, float high) { return low + (high - low) * (static_cast<float>(Next() >> 8) / 16777215.0f); }
    int Range(int low, int high);  // without `high`; returns `low` if the range is empty
    template <class Vector> Vector InsideUnitCircle() {
        for (;;) {
            const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f);
            if (x * x + y * y <= 1) return Vector(x, y);
        }
    }
private:
    uint64_t mState = 0;
};

// Makes a new identifier that nobody can guess, such as "0f8fad5b-d9cb-469f-a165-70867728950e". Any thread may call it.
std::string MakeGuid();

}  // namespace qd
