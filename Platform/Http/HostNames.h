#pragma once
#include <functional>
#include <string>
#include <vector>

namespace qd {

// Asks the system for the IP addresses of a host. `onDone` is called on the main thread in a later frame. If no address
// was found, `problem` has the reason.
void ResolveHostName(
    std::string name, std::function<void(std::vector<std::string> addresses, std::string problem)> onDone);

}  // namespace qd
