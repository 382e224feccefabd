#include "Platform/Base/Object.h"

namespace qd {

static constinit std::atomic<LiveCount*> sFirstLive = nullptr;

LiveCount::LiveCount(std::string_view type) : Type(type), Next(sFirstLive.load()) {
    while (!sFirstLive.compare_exchange_weak(Next, this)) {}
}

std::string ListLiveObjects() {
    std::string list;
    for (const LiveCount* live = sFirstLive; live; live = live->Next)
        if (const int count = live->Objects) list += std::string(live->Type) + ": " + std::to_string(count) + "\n";
    return list;
}

EmptyReference::EmptyReference(std::string_view type) : std::logic_error("there is no " + std::string(type)) {}

}  // namespace qd
