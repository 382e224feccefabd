// Finds a timed event of the base by its class `T`: the first in the order in which they came.
#pragma once
#include "Game/Controllers/Base/BaseController.h"

namespace qd::TimedEncounters {

struct Any {
    template <class T> bool operator()(const T&) const { return true; }
};

// It has begun, and its shop is still open.
template <class T, class Fits = Any> T* FindActive(const BaseController& base, const Fits& fits = {}) {
    return base.FindObj<T>([&](T& event) { return event.IsActive() && fits(event); });
}
// It is announced, and its shop hasn't closed.
template <class T, class Fits = Any> T* FindAnnounced(const BaseController& base, const Fits& fits = {}) {
    return base.FindObj<T>([&](T& event) { return event.EventAnnounced() && !event.ShopClosed() && fits(event); });
}
template <class T> std::vector<Ref<T>> AllActive(const BaseController& base) {
    std::vector<Ref<T>> events = base.FindAllObjectsOf<T>();
    std::erase_if(events, [](const Ref<T>& event) { return !event->IsActive(); });
    return events;
}

}  // namespace qd::TimedEncounters
