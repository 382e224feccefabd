#pragma once
#include "Platform/Base/Object.h"
#include "QDProto/Lines.h"
#include <cstdlib>
#include <map>
#include <string>

namespace qd {

// Returns the number of objects of each class. They are only counted in debug builds, as for `./test --asan`.
inline std::map<std::string, int> CountLiveObjects() {
    std::map<std::string, int> counts;
    ForEachLine(ListLiveObjects(), [&](std::string_view line) {
        const size_t colon = line.rfind(": ");
        if (colon != line.npos) counts[std::string(line.substr(0, colon))] += std::atoi(line.data() + colon + 2);
    });
    return counts;
}

}  // namespace qd
