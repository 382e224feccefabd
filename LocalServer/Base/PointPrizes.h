#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// Prizes of an event that are reached by points. The cheapest comes first. Each can be claimed once, after the one
// before it.
struct PointPrize {
    std::string Type;
    int Count = 1, Price = 0;
};

struct PointPrizes {
    std::vector<PointPrize> All;

    void Describe(BaseObject& event) const;  // sets the values of a new event, which has no points yet
    bool HasWaiting(const BaseObject& event) const;
    std::string ListLine(const BaseObject& event) const;  // "v,ID,lpe,1;2;3"
    // The orders "lp" (list the prizes) and "cz,PRIZE,1" (claim one).
    const char* List(BaseChange& base, const BaseObject& event) const;
    const char* Take(BaseChange& base, BaseObject& event, const Words& values) const;
    // Gives all prizes that were reached but not claimed.
    void GiveMissed(BaseChange& base, const BaseObject& event) const;
};

// Gives an event's prize, and announces it as news.
void GivePrize(BaseChange& base, std::string_view prize, int count);

}  // namespace qd::server
