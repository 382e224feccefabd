#pragma once
#include "LocalServer/Base/Orders.h"

namespace qd::server {

// A prize for players who have earned `Price` points in an event. Each prize can be claimed once, and only after the
// previous one.
struct PointPrize {
    std::string Type;
    int Count = 1, Price = 0;
};

struct PointPrizes {
    std::vector<PointPrize> All;

    void Describe(BaseObject& event) const;
    bool HasWaiting(const BaseObject& event) const;
    std::string ListLine(const BaseObject& event) const;
    // Carry out the client's requests to list the prizes and to claim one.
    const char* List(BaseChange& base, const BaseObject& event) const;
    const char* Take(BaseChange& base, BaseObject& event, const Words& values) const;
    void GiveMissed(BaseChange& base, const BaseObject& event) const;
};

// Also announces the prize as news.
void GivePrize(BaseChange& base, std::string_view prize, int count);

}  // namespace qd::server
