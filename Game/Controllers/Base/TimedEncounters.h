#pragma once
#include "Game/Controllers/Base/BaseController.h"

namespace qd::TimedEncounters {

struct Any {
    template <class T> bool operator()(const T&) const { return true; }
};

// Finds an event of class `T` that is announced and whose shop is still open. Among several, it prefers an event that
// runs now. If none runs, it returns the event that was announced first, as the player may still claim its prizes.
template <class T, class Fits = Any> T* FindAnnounced(const BaseController& base, const Fits& fits = {}) {
    const auto isAnnounced = [&](T& event) { return event.EventAnnounced() && !event.ShopClosed() && fits(event); };
    T* running = base.FindObj<T>([&](T& event) { return event.IsEventInRunningState() && isAnnounced(event); });
    return running ? running : base.FindObj<T>(isAnnounced);
}

}  // namespace qd::TimedEncounters
