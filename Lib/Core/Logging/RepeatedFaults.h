#pragma once
#include "Lib/Core/Logger.h"
#include <map>

namespace qd {

// For faults that somebody outside can repeat as often as they like: the first of a kind is worth a report, the others
// are counted. Main thread.
class RepeatedFaults {
public:
    // True for the first of its kind. The log then hears of the tenth, the hundredth, the thousandth ...
    bool IsFirst(std::string_view kind, const Logger& log);
private:
    static constexpr size_t MAX_KINDS = 100;  // all further kinds count as one
    std::map<std::string, int64_t, std::less<>> mCounts;
};

}  // namespace qd
