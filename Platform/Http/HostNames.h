#pragma once
#include <functional>
#include <string>
#include <vector>

namespace qd {

// Asks the system for the addresses of a host, in its order. The callback comes with the posted work of a later frame;
// `problem` says why there are none.
void ResolveHostName(
    std::string name, std::function<void(std::vector<std::string> addresses, std::string problem)> onDone);

}  // namespace qd
