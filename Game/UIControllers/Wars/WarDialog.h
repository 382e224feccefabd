#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// A war between alliances, by its object in the base.
struct WarInitData : DialogInitProperties {
    explicit WarInitData(std::string_view warId) : WarId(warId) {}
    const std::string WarId;
};

}  // namespace qd
