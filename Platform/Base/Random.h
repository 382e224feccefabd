#pragma once
#include <cstdint>
#include <string>

namespace qd {

// Uniform numbers; the same seed gives the same numbers on every machine.
class Random {
public:
    explicit Random(uint64_t seed) { SetSeed(seed); }
    static Random& Shared();  // one for each thread, seeded anew at each start
    void SetSeed(uint64_t seed);
    uint32_t Next();
    float Unit() { return static_cast<float>(Next() >> 8) * 0x1p-24f; }  // from 0, below 1
    // both ends included
    float Range(float low, float high) { return low + (high - low) * (static_cast<float>(Next() >> 8) / 16777215.0f); }
    int Range(int low, int high);  // `high` excluded; `low` when the range is empty
    template <class Vector> Vector InsideUnitCircle() {
        for (;;) {
            const float x = Range(-1.0f, 1.0f), y = Range(-1.0f, 1.0f);
            if (x * x + y * y <= 1) return Vector(x, y);
        }
    }
private:
    uint64_t mState = 0;
};

// A new identifier that nobody can guess: "0f8fad5b-d9cb-469f-a165-70867728950e". Any thread.
std::string MakeGuid();

}  // namespace qd
