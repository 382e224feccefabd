#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// The prizes that players get for points in an event, the cheapest first. Each prize can be claimed once, and only
// after the previous one.
struct PointPrize {
    std::string Type;
    int Count = 1, Price = 0;
};

struct PointPrizes {
    std::vector<PointPrize> All;

    void Describe(BaseObject& event) const;
    bool HasWaiting(const BaseObject& event) const;
    std::string ListLine(const BaseObject& event) const;  // the line that tells the client the numbers of all prizes
    // The orders "lp" (list the prizes) and "cz,PRIZE,1" (claim one).
    const char* List(BaseChange& base, const BaseObject& event) const;
    const char* Take(BaseChange& base, BaseObject& event, const Words& values) const;
    void GiveMissed(BaseChange& base, const BaseObject& event) const;
};

// Gives an event's prize, and announces it as news.
void GivePrize(BaseChange& base, std::string_view prize, int count);

}  // namespace qd::server
