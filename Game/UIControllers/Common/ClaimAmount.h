#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Claims a prize of an event or a war. If the player can claim several at once, asks how many.
//
// `prizePath` is the path of the prize in the data tree. The value "mostToClaim" at this path is the highest number
// that the player can claim. The caller must update it when points or prizes change. `claim` receives the number that
// the player has chosen.
namespace ClaimAmount {
void Claim(std::string_view prizePath, Ref<CallWith<int>> claim);
}  // namespace ClaimAmount

struct ClaimAmountInitData : DialogInitProperties {
    ClaimAmountInitData(std::string_view prizePath, Ref<CallWith<int>> claim)
        : PrizePath(prizePath), OnClaim(std::move(claim)) {}
    const std::string PrizePath;
    const Ref<CallWith<int>> OnClaim;
};

}  // namespace qd
