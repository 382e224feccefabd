#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"

namespace qd {

// The code of the friend who invited the player. Both get a reward, and each player can redeem only one code.
namespace InviteCode {
// Sends the code. Without a connection `onAnswer` gets a failure at once. On success a friend request is sent to
// `friendId`, unless it is empty.
void Redeem(std::string_view code, FrameworkCallback onAnswer, std::string_view friendId = {});
void LogSubmitted(std::string_view code);
}  // namespace InviteCode

}  // namespace qd
