#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Takes a prize of an event or a war: how many, if there is a choice, and whether what has no room is to be lost.
//
//     ClaimAmount::Claim("/instances.base.7.prizes.a", CallWith<int>::Make<&Event::ClaimPrize>(event, "a"));
//
// The prize's container says in "mostToClaim" how many can be taken now; whoever owns it keeps that true while points
// and prizes change. It has its price as "type.cost", what each brings as "type.numPerClaim", and the item as "reward".
namespace ClaimAmount {
void Claim(std::string_view prizePath, Ref<CallWith<int>> claim);
}  // namespace ClaimAmount

// Asks how many.
struct ClaimAmountInitData : DialogInitProperties {
    ClaimAmountInitData(std::string_view prizePath, Ref<CallWith<int>> claim)
        : PrizePath(prizePath), OnClaim(std::move(claim)) {}
    const std::string PrizePath;
    const Ref<CallWith<int>> OnClaim;
};

}  // namespace qd
