#include "LocalServer/Base/PointPrizes.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

static bool IsTaken(const BaseObject& event, size_t prize) {
    return NumberIn(event.Values, fmt::format("prizes.{}.claimed", prize + 1)) > 0;
}

static bool IsClaimable(const PointPrize& prize, const BaseObject& event, size_t index) {
    return prize.Price <= NumberIn(event.Values, "points") && !IsTaken(event, index);
}

// Clients number the prizes from 1.
void PointPrizes::Describe(BaseObject& event) const {
    event.Values = {{"points", 0}, {"hasClaimable", 0}, {"eventNotifType", "persistent"}};
    for (size_t i = 0; i < All.size(); ++i) {
        const std::string key = fmt::format("prizeData.{}.", i + 1);
        const int place = static_cast<int>(i) + 1;
        for (const std::string_view order : {"index", "order", "sortOrder"})
            event.Values.emplace_back(key + std::string(order), place);
        event.Values.emplace_back(key + "cost", All[i].Price);
        event.Values.emplace_back(key + "maxClaim", 1);
        event.Values.emplace_back(key + "numPerClaim", All[i].Count);
        event.Values.emplace_back(key + "instanceType", Value(">!/objects." + All[i].Type));
    }
}

bool PointPrizes::HasWaiting(const BaseObject& event) const {
    for (size_t i = 0; i < All.size(); ++i)
        if (IsClaimable(All[i], event, i)) return true;
    return false;
}

std::string PointPrizes::ListLine(const BaseObject& event) const {
    std::string list, line;
    for (size_t i = 1; i <= All.size(); ++i) (list += list.empty() ? "" : ";") += ToText(i);
    AppendLine(line, 'v', event.Id, "lpe", list);
    return line;
}

const char* PointPrizes::List(BaseChange& base, const BaseObject& event) const {
    base.Lines += ListLine(event);
    base.Tell('v', event.Id, "lp");
    return nullptr;
}

const char* PointPrizes::Take(BaseChange& base, BaseObject& event, const Words& values) const {
    size_t number = 0;
    if (values.empty() || !FromText(values[0], number) || number < 1 || number > All.size()) return "unknown";
    const size_t index = number - 1;
    if (IsTaken(event, index)) return "over";
    // The player must have claimed the previous prize, or must own it already.
    const bool isOpen = index == 0 || IsTaken(event, index - 1) || base.AmountOf(All[index - 1].Type) > 0;
    if (!IsClaimable(All[index], event, index) || !isOpen) return "need";
    base.Set(event, fmt::format("prizes.{}.claimed", number), 1);
    GivePrize(base, All[index].Type, All[index].Count);
    return nullptr;
}

void PointPrizes::GiveMissed(BaseChange& base, const BaseObject& event) const {
    for (size_t i = 0; i < All.size(); ++i)
        if (IsClaimable(All[i], event, i)) GivePrize(base, All[i].Type, All[i].Count);
}

void GivePrize(BaseChange& base, std::string_view prize, int count) {
    base.Grant(prize, count);
    const BaseObject* object = base.Base.Find(prize);
    base.Tell("vp", Clock::UnixMilliseconds(), 1, '|', -1, "eps", prize, count, object ? object->Id : 0);
}

}  // namespace qd::server
