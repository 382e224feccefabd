#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// Prizes of an event that are reached by its points: the cheapest first, each can be taken once, after the one before.
struct PointPrize {
    std::string Type;
    int Count = 1, Price = 0;
};

struct PointPrizes {
    std::vector<PointPrize> All;

    void Describe(BaseObject& event) const;  // for a new one, which has no points yet
    bool HasWaiting(const BaseObject& event) const;
    std::string ListLine(const BaseObject& event) const;  // "v,ID,lpe,1;2;3"
    // The orders "lp" and "cz,PRIZE,1".
    const char* List(BaseChange& base, const BaseObject& event) const;
    const char* Take(BaseChange& base, BaseObject& event, const Words& values) const;
    void GiveMissed(BaseChange& base, const BaseObject& event) const;  // what was reached and not taken, in the end
};

void GivePrize(BaseChange& base, std::string_view prize, int count);  // of an event, with its news

}  // namespace qd::server
