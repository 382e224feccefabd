#include "Platform/Base/Random.h"
#include <fmt/format.h>
#include <random>

namespace qd {

Random& Random::Shared() {
    thread_local Random shared(std::random_device{}());
    return shared;
}

void Random::SetSeed(uint64_t seed) {
    mState = 0;
    Next();
    mState += seed;
    Next();
}

uint32_t Random::Next() {  // the algorithm PCG32
    const uint64_t old = mState;
    mState = old * 6364136223846793005u + 1442695040888963407u;
    const auto mixed = static_cast<uint32_t>((old >> 18 ^ old) >> 27);
    const auto turn = static_cast<uint32_t>(old >> 59);
    return mixed >> turn | mixed << (-turn & 31);
}

int Random::Range(int low, int high) {
    if (high <= low) return low;
    const auto size = static_cast<uint64_t>(static_cast<int64_t>(high) - low);
    return static_cast<int>(low + static_cast<int64_t>(Next() * size >> 32));
}

std::string MakeGuid() {
    std::random_device source;
    uint64_t high = uint64_t(source()) << 32 | source(), low = uint64_t(source()) << 32 | source();
    high = (high & ~0xf000ull) | 0x4000;  // sets the version to 4, which means that the identifier is random
    low = (low & ~(3ull << 62)) | 1ull << 63;
    return fmt::format("{:08x}-{:04x}-{:04x}-{:04x}-{:012x}", high >> 32, high >> 16 & 0xffff, high & 0xffff, low >> 48,
        low & 0xffffffffffff);
}

}  // namespace qd
