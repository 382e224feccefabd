#pragma once
#include "Lib/Core/Logger.h"
#include <map>

namespace qd {

// For errors that may occur many times because a server or a player causes them. The first error of each kind is
// reported, the others are counted. Main thread.
class RepeatedFaults {
public:
    // Returns true for the first error of its kind. Later errors are only logged if they are the 10th, the 100th, the
    // 1000th and so on.
    bool IsFirst(std::string_view kind, const Logger& log);
private:
    static constexpr size_t MAX_KINDS = 100;  // all further kinds are counted together
    std::map<std::string, int64_t, std::less<>> mCounts;
};

}  // namespace qd
