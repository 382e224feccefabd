#pragma once
#include <string>
#include <string_view>

namespace qd {

// Leads a value of the data tree to what a VIP rank is and gives: `SetItem("vip", VipPath(rank))`.
inline std::string VipPath(std::string_view rank) {
    return rank.empty() ? ">!/static.defaultVIPRank" : ">/instances.base.VIP.table." + std::string(rank);
}

}  // namespace qd
