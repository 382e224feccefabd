#include "Platform/Http/HostNames.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include <algorithm>
#include <memory>
#include <netdb.h>
#include <thread>

namespace qd {

static std::string Resolve(const std::string& name, std::vector<std::string>& addresses) {
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    if (const int problem = getaddrinfo(name.c_str(), nullptr, &hints, &found)) return gai_strerror(problem);
    const std::unique_ptr<addrinfo, void (*)(addrinfo*)> owner(found, freeaddrinfo);
    for (const addrinfo* entry = found; entry; entry = entry->ai_next) {
        char text[NI_MAXHOST] = "";
        if (getnameinfo(entry->ai_addr, entry->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST) == 0
            && std::ranges::find(addresses, text) == addresses.end())
            addresses.emplace_back(text);
    }
    return {};
}

void ResolveHostName(
    std::string name, std::function<void(std::vector<std::string> addresses, std::string problem)> onDone) {
    // At the end, `onDone` is moved to the main thread, since the objects that it holds must be deleted there.
    auto resolve = [name = std::move(name), onDone = std::move(onDone)]() mutable {
        std::vector<std::string> addresses;
        std::string problem = Resolve(name, addresses);
        MainThread::Post([onDone = std::move(onDone), addresses = std::move(addresses), problem = std::move(problem)] {
            onDone(addresses, problem);
        });
    };
    if (Workers::ArePaused()) return Workers::Run(std::move(resolve));
    // Each host gets its own thread, since the system may take many seconds to find one of them.
    std::thread(std::move(resolve)).detach();
}

}  // namespace qd
