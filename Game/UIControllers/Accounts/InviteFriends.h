#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The player's own code for friends, and what they get for those who have come.
struct InviteFriendsInitData : DialogInitProperties {
    bool CanLoadDialog() override;                      // not while the server has no invitations
};

// What a friend's code has brought: "/objects.Coins".
struct SocialCodeAcceptedInitData : DialogInitProperties {
    SocialCodeAcceptedInitData(std::string_view item, int quantity) : Item(item), Quantity(quantity) {}
    const std::string Item;
    const int Quantity;
};

}  // namespace qd
