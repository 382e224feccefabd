#pragma once
#include <functional>
#include <string>
#include <vector>

namespace qd {

// Asks the system for the addresses of a host. They keep the system's order. `onDone` is called with the posted work of
// a later frame; if there are no addresses, `problem` says why.
void ResolveHostName(
    std::string name, std::function<void(std::vector<std::string> addresses, std::string problem)> onDone);

}  // namespace qd
