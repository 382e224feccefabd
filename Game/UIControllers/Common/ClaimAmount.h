#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Claims a prize of an event or a war. If the player can claim several at once, asks how many. Warns them if their
// storage has no room for all of them.
//
//     ClaimAmount::Claim("/instances.base.7.prizes.a", CallWith<int>::Make<&Event::ClaimPrize>(event, "a"));
//
// The first argument is the path of the prize in the data tree. "mostToClaim" says there how many can be claimed now.
// The caller must update it when points or prizes change. "type.cost" is the price, "type.numPerClaim" the number of
// items in one prize, and "reward" the item.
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
