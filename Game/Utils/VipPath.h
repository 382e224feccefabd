#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Returns a link to the data of a VIP rank. After `SetItem("vip", VipPath(rank))`, the rank's number is at "vip.rank"
// in the data tree.
inline std::string VipPath(std::string_view rank) {
    return rank.empty() ? ">!/static.defaultVIPRank" : ">/instances.base.VIP.table." + std::string(rank);
}

// Whether players see the VIP ranks of others, in the chat and on maps. Some servers have no such ranks, or keep them
// private.
inline bool ShowsVipRanks() {
    const Context* flags = Context::Root().Exists("instances.base.GameFeatures");
    const auto isOn = [&](const char* flag) { return flags && flags->GetValueOrElse(flag, 0) != 0; };
    return isOn("vip") && (isOn("vip_mark_display") || isOn("vip_visibility_setting"));
}

// The number of a rank that other players see; 0 if there is none.
inline int ShownVipRank(std::string_view rank) {
    return ShowsVipRanks() ? Context::Root().GetValueOrElse(VipPath(rank).substr(VipPath(rank).find('/')) + ".rank", 0)
                           : 0;
}

}  // namespace qd
