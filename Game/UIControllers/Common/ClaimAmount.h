#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Takes a prize of an event or a war. Asks the player how many to take, if they can choose, and warns them if there is
// no room for all of it.
//
//     ClaimAmount::Claim("/instances.base.7.prizes.a", CallWith<int>::Make<&Event::ClaimPrize>(event, "a"));
//
// The first argument is the prize's path. Its "mostToClaim" says how many can be taken now, and must be updated when
// points or prizes change. "type.cost" is its price, "type.numPerClaim" how many items it brings, and "reward" the
// item.
namespace ClaimAmount {
void Claim(std::string_view prizePath, Ref<CallWith<int>> claim);
}  // namespace ClaimAmount

// Opens the dialog that asks how many to take.
struct ClaimAmountInitData : DialogInitProperties {
    ClaimAmountInitData(std::string_view prizePath, Ref<CallWith<int>> claim)
        : PrizePath(prizePath), OnClaim(std::move(claim)) {}
    const std::string PrizePath;
    const Ref<CallWith<int>> OnClaim;
};

}  // namespace qd
