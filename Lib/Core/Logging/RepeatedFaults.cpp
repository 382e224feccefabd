/*
 * Counts faults by the first 60 characters of their kind, in a map that can't grow without limit.
 */
#include "Lib/Core/Logging/RepeatedFaults.h"

namespace qd {

bool RepeatedFaults::IsFirst(std::string_view kind, const Logger& log) {
    constexpr size_t LONGEST_NAME = 60;
    kind = kind.substr(0, LONGEST_NAME);
    if (mCounts.size() >= MAX_KINDS && !mCounts.contains(kind)) kind = "others";
    const int64_t count = ++mCounts.emplace(kind, 0).first->second;
    if (count == 1) return true;
    // Finds the first power of ten that isn't below the count: 100 ends at 100 and is logged, 101
    // ends at 1000 and isn't.
    int64_t round = 10;
    while (round < count) round *= 10;
    if (round == count) log.Warn("The same fault for the ", count, "th time: ", kind);
    return false;
}

}  // namespace qd
