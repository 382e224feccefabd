#pragma once
#include "Lib/Core/Logger.h"
#include <map>

namespace qd {

// For errors that servers or players can cause as often as they like: the first of each kind is reported, the others
// are only counted. Main thread.
class RepeatedFaults {
public:
    // True for the first error of its kind. After that, only the tenth, the hundredth, the thousandth and so on are
    // logged.
    bool IsFirst(std::string_view kind, const Logger& log);
private:
    static constexpr size_t MAX_KINDS = 100;  // all further kinds count as one
    std::map<std::string, int64_t, std::less<>> mCounts;
};

}  // namespace qd
