// Finds a timed event of the base by its class `T`: the first in the order in which they came.
#pragma once
#include "Game/Controllers/Base/BaseController.h"

namespace qd::TimedEncounters {

struct Any {
    template <class T> bool operator()(const T&) const { return true; }
};

// It is announced, and its shop hasn't closed.
template <class T, class Fits = Any> T* FindAnnounced(const BaseController& base, const Fits& fits = {}) {
    return base.FindObj<T>([&](T& event) { return event.EventAnnounced() && !event.ShopClosed() && fits(event); });
}

}  // namespace qd::TimedEncounters
