// Finds a timed event of the base by its class `T`.
#pragma once
#include "Game/Controllers/Base/BaseController.h"

namespace qd::TimedEncounters {

struct Any {
    template <class T> bool operator()(const T&) const { return true; }
};

// Finds the event that is announced and whose shop hasn't closed. If there are several, it is the one that goes on now,
// or else the first that was announced, as its prizes may not have been taken yet.
template <class T, class Fits = Any> T* FindAnnounced(const BaseController& base, const Fits& fits = {}) {
    const auto isAnnounced = [&](T& event) { return event.EventAnnounced() && !event.ShopClosed() && fits(event); };
    T* running = base.FindObj<T>([&](T& event) { return event.IsEventInRunningState() && isAnnounced(event); });
    return running ? running : base.FindObj<T>(isAnnounced);
}

}  // namespace qd::TimedEncounters
