#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include <vector>

namespace qd {

// What has come with a pack that the player has just taken, by types and amounts, and the way to it.
struct PackReceivedInitData : DialogInitProperties {
    using Goods = std::vector<std::pair<std::string, int64_t>>;
    PackReceivedInitData(std::string_view name, Goods things) : Name(name), Things(std::move(things)) {}
    const std::string Name;
    const Goods Things;
};

}  // namespace qd
